#!/usr/bin/env python3
"""Writes st_shop.json: the decorations, toys, skins, ingredients and seasonings on sale."""

from tables import read, write

GOLD, PINK, BLUE, DECORATION_COIN, CLOVER = 1, 2, 3, 7, 8
DECORATION, PROP, MATERIAL, SKIN = 4, 5, 8, 9
NO_LIMIT = 9999
DAY, FOR_EVER = 86400, -1

# Restaurant level, currency and price of each decoration. Tables go on sale with the chapter whose guests need them.
DECORATIONS = {
    1010101: (1, GOLD, 500), 1010201: (1, GOLD, 1000), 1010202: (2, GOLD, 5000), 1010203: (4, GOLD, 20000),
    1010204: (8, GOLD, 60000), 1010301: (1, GOLD, 10000), 1010401: (1, GOLD, 8000), 1010402: (3, GOLD, 30000),
    1010403: (6, GOLD, 80000), 1010501: (1, GOLD, 800), 1010601: (1, GOLD, 3000), 1010703: (1, GOLD, 2000),
    1010709: (2, GOLD, 4000), 1010711: (14, GOLD, 25000), 1010712: (11, GOLD, 50000), 1010801: (1, GOLD, 10000),
    1020101: (3, DECORATION_COIN, 5), 1020201: (3, DECORATION_COIN, 20), 1020202: (3, DECORATION_COIN, 60),
    1020203: (4, DECORATION_COIN, 200), 1020204: (8, DECORATION_COIN, 500), 1020301: (3, DECORATION_COIN, 150),
    1020401: (3, DECORATION_COIN, 100), 1020402: (4, DECORATION_COIN, 300), 1020403: (13, DECORATION_COIN, 700),
    1020501: (3, DECORATION_COIN, 8), 1020601: (3, DECORATION_COIN, 40), 1020602: (4, DECORATION_COIN, 80),
    1020701: (3, DECORATION_COIN, 60), 1020702: (3, DECORATION_COIN, 120), 1020703: (4, DECORATION_COIN, 150),
    1020704: (9, PINK, 200), 1020705: (10, PINK, 350), 1020706: (12, PINK, 500), 1020801: (3, DECORATION_COIN, 150),
}

# Treats and toys, five for dogs and five for cats, and two items that keep pets loyal.
TOYS = {
    50010: (GOLD, 5000), 50011: (GOLD, 12000), 50012: (BLUE, 15), 50013: (BLUE, 28), 50014: (PINK, 25),
    50015: (GOLD, 5000), 50016: (GOLD, 12000), 50017: (BLUE, 15), 50019: (BLUE, 28), 50020: (PINK, 25),
    50021: (GOLD, 110000), 50022: (GOLD, 110000),
}

# Featured goods of the markets: material, days for which it can be used, currency, price. Everybody can always use the basic
# quality.
INGREDIENTS = (
    (800032, 3, GOLD, 8000), (800202, 3, GOLD, 8000), (800022, 1, GOLD, 6000), (800042, 7, GOLD, 15000),
    (800033, 3, BLUE, 12), (800203, 3, BLUE, 12), (800133, 7, BLUE, 25), (800283, 1, CLOVER, 20),
    (800084, 3, CLOVER, 60), (800104, 3, BLUE, 30), (800162, FOR_EVER, GOLD, 150000), (800033, FOR_EVER, BLUE, 180),
    (800204, FOR_EVER, PINK, 120), (800285, FOR_EVER, PINK, 280),
)
SEASONINGS = (
    (850012, 3, GOLD, 10000), (850022, 3, GOLD, 10000), (850032, 7, GOLD, 18000), (850043, 3, BLUE, 15),
    (850053, 3, BLUE, 15), (850063, 1, CLOVER, 20), (850074, 3, CLOVER, 60), (850084, 3, BLUE, 35),
    (850022, FOR_EVER, GOLD, 180000), (850013, FOR_EVER, BLUE, 200), (850044, FOR_EVER, PINK, 150),
    (850075, FOR_EVER, PINK, 300),
)


# All other materials are on sale now and then. For each quality: days, currency, price, weight in the draw.
USUAL = {2: (3, GOLD, 8000, 3), 3: (3, BLUE, 12, 2), 4: (3, BLUE, 30, 1), 5: (7, PINK, 60, 1)}
FEATURED_WEIGHT = 8


def market_of(featured, material_type):
    yield from ((*offer, FEATURED_WEIGHT) for offer in featured)
    for row in read("menu_material"):
        if row["type"] == material_type and row["quality"] in USUAL and row["config_id"] not in (offer[0] for offer in featured):
            yield row["config_id"], *USUAL[row["quality"]]


def goods(shop, goods_id, kind, item, price_type, price, number=1, level=1, times=NO_LIMIT, weight=0):
    return {"shop_id": shop, "res_level": level, "player_level": 0, "goods_id": goods_id, "item_type": kind,
            "item_id": item, "item_number": number, "price_type": price_type, "price": price, "weight": weight,
            "necessary": 1, "special": 1, "times": times, "visual": 1, "shop_update": 0}


def rows():
    for place, row in enumerate(read("res_furniture"), 1):
        level, currency, price = DECORATIONS[row["furniture_id"]]
        yield goods(1, 1000 + place, DECORATION, row["furniture_id"], currency, price, level=level)
    for place, (toy, (currency, price)) in enumerate(TOYS.items(), 1):
        yield goods(2, 2000 + place, PROP, toy, currency, price)
    for skin in read("pet_skin"):
        if skin["way"] == 1:
            yield goods(3, skin["skin_id"], SKIN, skin["skin_id"], PINK, skin["skin_price"], times=1)
    for shop, market in ((4, market_of(INGREDIENTS, 1)), (5, market_of(SEASONINGS, 2))):
        for place, (material, days, currency, price, weight) in enumerate(market, 1):
            yield goods(shop, 1000 * shop + place, MATERIAL, material, currency, price,
                        number=days * DAY if days > 0 else days, times=1, weight=weight)


write("shop", rows())
