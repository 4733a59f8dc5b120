#!/usr/bin/env python3
"""Writes st_menu_material_group.json: how well each seasoning suits each recipe, and up to what amount."""

from tables import read, write

TASTES = ("sour", "sweet", "spicy", "sault", "fresh")
SUGAR, MIDDLE_DOT = 5001, "·"

# The values of sugar for the first recipes, and those for the first cooking lesson, are set by hand.
SUGAR_MATCH = (5, 8, 0, -3, -2, -5, 8, 2, 1, -2, 2, 0, 6, 4, 5, 7, -5, 6, 0, 6, 10, 3)
SUGAR_THRESHOLD = {20001: 1, 20002: 1, 20004: 3, 20005: 1, 20006: 3, 20008: 1, 20017: 3}
LESSON = {(5002, 20002): 5, (5004, 20002): 5, (5007, 20002): 4}
# For sweet dishes: a pinch of salt brings out the taste, a little acid the fruit, and herbs always suit.
SWEETS = {5002: 7, 5003: 7, 5008: 9}


def match(seasoning, menu):
    """Seasonings suit dishes that already taste of them, and spoil those that don't."""
    pair = seasoning["group_id"], menu["menu_id"]
    if pair in LESSON:
        return LESSON[pair]
    if pair[0] == SUGAR and pair[1] - 20001 < len(SUGAR_MATCH):
        return SUGAR_MATCH[pair[1] - 20001]
    finer = {4: 1, 5: 4}.get(menu["menu_quality"], 0)  # good seasoning counts most for the finest dishes
    if menu["sweet"] >= 4 and menu["fresh"] <= 3 and not menu["spicy"] and pair[0] in SWEETS:
        return min(10, SWEETS[pair[0]] + finer)
    given = {taste: seasoning[taste] for taste in TASTES if seasoning[taste]}
    harmony = sum(menu[taste] * amount for taste, amount in given.items()) / sum(given.values())
    return max(-5, min(10, round(2.2 * harmony) - 3 + finer))


def threshold(seasoning, menu, suits):
    if seasoning["group_id"] == SUGAR and menu["menu_id"] in SUGAR_THRESHOLD:
        return SUGAR_THRESHOLD[menu["menu_id"]]
    # Fine dishes take more of a seasoning. For simple ones, a pinch of what suits them best is enough.
    return 3 if menu["menu_quality"] >= 3 or suits <= 4 else 1


def rows():
    for seasoning in read("menu_material"):
        if seasoning["type"] != 2 or seasoning["quality"] != 1:
            continue
        for menu in read("menu"):
            suits = match(seasoning, menu)
            yield {"group_id": seasoning["group_id"], "menu_id": menu["menu_id"], "match": suits,
                   "name": seasoning["name"].split(MIDDLE_DOT)[0], "threshold": threshold(seasoning, menu, suits)}


write("menu_material_group", rows())
