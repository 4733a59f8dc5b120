#!/usr/bin/env python3
"""Writes the tables that only say what each level takes: of the player, the restaurant, recipes, pets and VIPs."""

from tables import write

# For each restaurant level: experience up to the next level, open slots for staff and for dishes.
RESTAURANT = ((3, 3), (32, 4), (60, 4), (120, 5), (250, 5), (600, 6), (1000, 6), (2000, 7), (4000, 7), (8000, 8),
              (12000, 8), (20000, 9), (30000, 9), (50000, 10), (-1, 10))
VIP_MONEY = (0, 10, 100, 500, 1000, 2000, 5000, 10000, 50000, 100000, 200000, 400000, 1000000)


def pet_levels():
    needed = 0
    for level in range(1, 101):
        needed += 10 * -(-level // 10)
        yield {"favour_level": level, "favour_exp": needed if level < 100 else 10000, "skill_num": level // 10}


write("player_lv", ({"player_level": level, "player_exp": int(1000 * level**0.8 + 1e-6),
                     "gold_limit": 5_000_000 + 200_000 * (level - 1)} for level in range(1, 2001)))
write("res_lv", ({"res_level": level, "res_exp": exp, "menu_max": slots, "employee_max": slots}
                 for level, (exp, slots) in enumerate(RESTAURANT, 1)))
write("res_block", ({"res_level": level, "long_add": int(level > 1), "wide_add": int(level > 1)}
                    for level in range(1, 16)))
write("menu_lv", ({"menu_level": level, "menu_exp": (level - 1) // 5 + 1 if level < 100 else -1}
                  for level in range(1, 101)))
write("pet_exp", pet_levels())
write("vip", ({"vip_level": level, "money": money, "vip_reward_id": 1, "vipday_reward_id": 2}
              for level, money in enumerate(VIP_MONEY)))
