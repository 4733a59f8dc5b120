#!/usr/bin/env python3
"""Writes st_menu_material_group.json: how well each seasoning suits each recipe, and up to which amount."""

from tables import read, write

TASTES = ("sour", "sweet", "spicy", "sault", "fresh")
SUGAR, MIDDLE_DOT = 5001, "·"

# Sugar is set by hand for the first recipes; so is what the first lesson in cooking uses.
SUGAR_MATCH = (5, 8, 0, -3, -2, -5, 8, 2, 1, -2, 2, 0, 6, 4, 5, 7, -5, 6, 0, 6, 10, 3)
SUGAR_THRESHOLD = {20001: 1, 20002: 1, 20004: 3, 20005: 1, 20006: 3, 20008: 1, 20017: 3}
LESSON = {(5002, 20002): 5, (5004, 20002): 5, (5007, 20002): 4}


def match(seasoning, menu):
    """Seasonings suit dishes that already taste of them, and spoil those that don't."""
    pair = seasoning["group_id"], menu["menu_id"]
    if pair in LESSON:
        return LESSON[pair]
    if pair[0] == SUGAR and pair[1] - 20001 < len(SUGAR_MATCH):
        return SUGAR_MATCH[pair[1] - 20001]
    given = {taste: seasoning[taste] for taste in TASTES if seasoning[taste]}
    harmony = sum(menu[taste] * amount for taste, amount in given.items()) / sum(given.values())
    return max(-5, min(10, round(2.2 * harmony) - 3))


def threshold(seasoning, menu, suits):
    if seasoning["group_id"] == SUGAR and menu["menu_id"] in SUGAR_THRESHOLD:
        return SUGAR_THRESHOLD[menu["menu_id"]]
    # A pinch is enough of what suits best; dishes of many ingredients bear more.
    return 1 if suits >= 7 or (suits > 0 and menu["menu_quality"] <= 2) else 3


def rows():
    for seasoning in read("menu_material"):
        if seasoning["type"] != 2 or seasoning["quality"] != 1:
            continue
        for menu in read("menu"):
            suits = match(seasoning, menu)
            yield {"group_id": seasoning["group_id"], "menu_id": menu["menu_id"], "match": suits,
                   "name": seasoning["name"].split(MIDDLE_DOT)[0], "threshold": threshold(seasoning, menu, suits)}


write("menu_material_group", rows())
