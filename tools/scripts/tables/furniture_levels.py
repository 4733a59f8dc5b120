#!/usr/bin/env python3
"""Writes st_res_furniture_level.json: how each decoration grows from level 1 to 15, and what that costs."""

from tables import read, write

GOLD, DECORATION_COIN = 1, 7
ENVIRONMENT, COMFORT = 1, 2
FLOOR, TABLE, CHECKOUT, STOVE, WALLPAPER, WALL_ORNAMENT, FLOOR_ORNAMENT, DOOR = range(1, 9)

# Attribute, value at level 1 and reach in cells of each floor ornament. Larger ornaments give more.
ORNAMENTS = {
    1010703: (ENVIRONMENT, 6, 3), 1010709: (ENVIRONMENT, 7, 1), 1010711: (ENVIRONMENT, 14, 2), 1010712: (ENVIRONMENT, 20, 3),
    1020701: (COMFORT, 8, 1), 1020702: (ENVIRONMENT, 10, 2), 1020703: (COMFORT, 12, 2), 1020704: (ENVIRONMENT, 15, 2),
    1020705: (COMFORT, 18, 3), 1020706: (ENVIRONMENT, 20, 3),
}
ANIMATED = (1010712,)  # these have one skeleton for all levels


def attributes(row, level):
    """Returns each attribute as (kind, value, range). Range 0 is the piece's own cells, others only the cells around it."""
    kind, fine = row["furniture_type"], row["theme_type"] - 1  # the second set is a little better
    if kind == FLOOR:
        return [(ENVIRONMENT, 10 + 2 * level + 2 * fine, 0)]
    if kind == TABLE:
        return [(COMFORT, 24 + 12 * level + 6 * fine, 0)]
    if kind == DOOR:
        return [(ENVIRONMENT, 6 + 2 * level + 2 * fine, 1)]
    if kind == WALLPAPER:
        return [(ENVIRONMENT, 1 + fine + level // 3, 2)]
    if kind == WALL_ORNAMENT:
        return [(ENVIRONMENT, row["furniture_quality"] + 2 + level // 3, 2)]
    if kind == STOVE:
        # It is too hot next to a poor stove, and cosy next to a good one.
        return [(COMFORT, level - 3 if level < 3 else level - 2, 1)]
    if kind == CHECKOUT and level > 1:
        return [(ENVIRONMENT, level - 1, 2)]
    if kind == FLOOR_ORNAMENT:
        attribute, value, reach = ORNAMENTS[row["furniture_id"]]
        return [(attribute, value + level - 1, reach)]
    return []


def price(row, level):
    """Returns the currency and the price of upgrading one copy to this level."""
    if level == 1:
        return 0, 0
    gold = {FLOOR: 500, TABLE: 300 * row["table_num"], CHECKOUT: 2000, STOVE: 2000, WALLPAPER: 300, WALL_ORNAMENT: 800,
            FLOOR_ORNAMENT: 1000, DOOR: 1000}[row["furniture_type"]] * level
    if row["furniture_type"] == FLOOR_ORNAMENT and row["theme_type"] == 2:
        return DECORATION_COIN, gold // 100
    return GOLD, gold


def rows():
    for row in read("res_furniture"):
        for level in range(1, 16):
            animated = row["furniture_id"] in ANIMATED
            stage = 1 if level == 1 or animated else 2 if level < 5 else 3
            picture = row["furniture_id"] * 100 + stage
            prop, number = price(row, level)
            cells = {"furniture_id": row["furniture_id"], "model_id": picture, "furniture_lvl": level, "pic_id": picture,
                     "prop_id": prop, "prop_num": number}
            given = attributes(row, level) + [(0, 0, 0)] * 3
            for slot, (kind, value, reach) in enumerate(given[:3], 1):
                cells |= {f"attribute{slot}": kind, f"attribute{slot}_value": value, f"attribute{slot}_range": reach}
            yield cells | {"use_lvl": level, "cost": 0, "if_animation": int(animated)}


write("res_furniture_level", rows())
