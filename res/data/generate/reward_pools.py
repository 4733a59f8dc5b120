#!/usr/bin/env python3
"""Writes st_reward_pool.json, from which the server draws: recipes for the recipe books, pets for recruitment."""

from tables import read, write

FIRST_PET_POOL = 1001  # of quality 1; the next qualities follow

pools = []
for menu in read("menu"):
    pools.append((1 if menu["menu_quality"] <= 2 else 2, 2, menu["menu_id"]))
for pet in read("pet"):
    pools.append((FIRST_PET_POOL + pet["quality"] - 1, 1, pet["pet_id"]))
for skin in read("pet_skin"):
    if skin["way"] == 4:
        pools.append((1003, 9, skin["skin_id"]))

write("reward_pool", ({"pool_id": pool, "reward_type": kind, "item_id": item, "number": 1, "range": 0, "weight": 1,
                       "res_level": 1, "player_level": 1} for pool, kind, item in sorted(pools)))
