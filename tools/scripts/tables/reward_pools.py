#!/usr/bin/env python3
"""Writes st_reward_pool.json, from which the server draws: what books and boxes hold, and pets for recruitment."""

from tables import read, write

FIRST_PET_POOL = 1001  # for quality 1; the pools of the other qualities follow
PRESENT, BASKET = 3, 4  # use_value1 of the boxes in st_prop
VIP_GIFT = 5  # a delighted VIP guest may leave one of these: an invitation, a toy, a can
CHIPS_IN_A_BOOK = 10
THREE_DAYS = 3 * 86400

# The restaurant level from which books contain a recipe. So they offer something new for weeks.
FROM_LEVEL = {20007: 3, 20009: 6, 20010: 7, 20013: 7, 20018: 8, 20011: 8, 20012: 9, 20024: 9, 20015: 10,
              20001: 10, 20019: 11, 20016: 11, 20021: 12, 20014: 12, 20023: 13, 20017: 13, 20020: 14, 20022: 14}

# pool, kind of reward, item, number
pools = [(PRESENT, 5, item, number) for item, number in ((1, 20000), (3, 20), (8, 10), (50001, 1), (50011, 2), (50016, 2))]
pools += [(VIP_GIFT, 5, item, 1) for item in (50001, 50013, 50017, 50019)]
for material in read("menu_material"):
    if material["type"] == 1 and material["quality"] == 2:
        pools.append((BASKET, 8, material["config_id"], THREE_DAYS))
for menu in read("menu"):
    if menu["menu_quality"] == 1:
        continue  # books promise better recipes; missions give these
    book = 1 if menu["menu_quality"] == 2 else 2
    level = FROM_LEVEL.get(menu["menu_id"], 1)
    pools += [(book, 2, menu["menu_id"], 1, level), (book, 5, menu["menu_chip_id"], CHIPS_IN_A_BOOK, level)]
for pet in read("pet"):
    pools.append((FIRST_PET_POOL + pet["quality"] - 1, 1, pet["pet_id"], 1))
for skin in read("pet_skin"):
    if skin["way"] == 4:
        pools.append((1003, 9, skin["skin_id"], 1))


def row(pool, kind, item, number, level=1):
    return {"pool_id": pool, "reward_type": kind, "item_id": item, "number": number, "range": 0, "weight": 1,
            "res_level": level, "player_level": 1}


write("reward_pool", (row(*entry) for entry in sorted(pools)))
