#!/usr/bin/env python3
"""Writes st_reward.json: the rewards of every mission, rank, pack and activity.

Screens show the first entries of a group (two of a rating grade, three of a mission, five of a league rank), so put the best
ones first."""

from tables import read, write

DAY = 86400


def pet(pet_id): return 1, pet_id, 1
def recipe(menu_id): return 2, menu_id, 1
def decoration(furniture_id, count=1): return 4, furniture_id, count
def item(prop_id, count): return 5, prop_id, count
def icon(head_id, days=0): return 6, head_id, days * DAY or -1
def material(material_id, days=0): return 8, material_id, days * DAY or -1
def skin(skin_id): return 9, skin_id, 1


def gold(count): return item(1, count)
def pink(count): return item(2, count)
def blue(count): return item(3, count)
def badges(count): return item(4, count)
def coins(count): return item(7, count)
def clovers(count): return item(8, count)
def ad_coins(count): return item(9, count)
def chips(menu_id, count): return item(59000 + menu_id - 20000, count)
def notes_on(menu_id): return chips(menu_id, TO_LEARN[menu_id] + 15)  # enough to learn the recipe and cook its first dishes


TO_LEARN = {menu["menu_id"]: menu["menu_chip_num"] for menu in read("menu")}
TICKET, CORK_TICKET, BOOK, FINE_BOOK, BASKET = 50001, 50026, 50002, 50003, 50018
PENCIL, DOG_TOY, CAT_TOY, WALK, NAP, CAN, SCROLL = 50008, 50011, 50016, 50021, 50022, 50023, 50024
BEST_DOG_TOY, BEST_CAT_TOY = 50014, 50020

groups = {
    1: [chips(20002, 50)],
    2: [gold(10000)],
    6: [pet(6002)],
    14: [blue(500)],
    16: [item(BOOK, 1)],
    17: [item(CORK_TICKET, 1)],
    18: [gold(10000)],

    # The main road of missions. It gives the recipes that the league asks for before the league opens.
    201: [pet(6009), item(TICKET, 1), gold(5000)],
    205: [chips(20005, 20), item(DOG_TOY, 3), gold(5000)],
    206: [item(BOOK, 1), blue(20), gold(10000)],
    342: [chips(20008, 15), item(TICKET, 1), gold(10000), coins(50), blue(10)],
    301: [recipe(20006), coins(100), gold(20000)],
    302: [material(800032), chips(20002, 20), gold(10000)],
    303: [recipe(20003), decoration(1010203), gold(30000)],
    304: [decoration(1020601), coins(200), gold(20000)],
    305: [recipe(20007), item(TICKET, 2), gold(40000)],
    306: [item(DOG_TOY, 5), item(CAT_TOY, 5), gold(20000)],
    307: [recipe(20009), coins(300), gold(60000)],
    308: [item(BOOK, 2), material(850023), gold(30000)],
    309: [recipe(20010), item(TICKET, 3), gold(80000)],
    310: [pet(6012), item(WALK, 3), item(NAP, 3)],
    311: [recipe(20004), coins(500), gold(100000)],
    312: [icon(20002), item(FINE_BOOK, 1), blue(50)],
    313: [decoration(1020702), item(FINE_BOOK, 1), item(TICKET, 2), gold(150000), notes_on(20024)],
    314: [ad_coins(100), clovers(50), gold(50000)],
    315: [skin(600104), notes_on(20015), item(TICKET, 3), gold(200000)],
    316: [recipe(20016), item(SCROLL, 50), blue(100)],
    425: [notes_on(20019), coins(500), gold(250000)],
    426: [chips(20016, 20), item(BASKET, 2), blue(50)],
    427: [decoration(1020703), coins(300), gold(100000)],
    428: [icon(40001), notes_on(20021), item(TICKET, 3), gold(300000)],
    429: [pink(100), item(FINE_BOOK, 1), gold(100000)],
    430: [item(SCROLL, 100), item(PENCIL, 20), item(CAN, 10)],
    431: [decoration(1020704), item(FINE_BOOK, 2), item(TICKET, 5), gold(400000), notes_on(20023)],
    432: [material(850073), coins(500), gold(200000)],
    433: [pink(100), chips(20016, 40), item(FINE_BOOK, 2)],
    434: [pet(6014), notes_on(20020), item(SCROLL, 150), gold(500000)],
    435: [pink(100), badges(50), blue(200)],
    436: [decoration(1020706), material(800155), gold(1000000)],
    437: [pink(300), item(SCROLL, 300), item(TICKET, 5)],
    438: [pink(500), item(FINE_BOOK, 5), gold(2000000)],
    # A player who has come this far has all the gold and badges that he needs.
    439: [pink(200), item(BEST_DOG_TOY, 10), item(BEST_CAT_TOY, 10)],
    440: [pink(200), item(FINE_BOOK, 5), item(TICKET, 10)],
    441: [pink(200), item(SCROLL, 300), item(CAN, 30)],
    442: [pink(300), item(BEST_DOG_TOY, 20), item(BEST_CAT_TOY, 20)],
    443: [pink(500), item(FINE_BOOK, 10), item(TICKET, 20)],
    # Small rewards for the second and third month. A permanent ingredient comes before the dish that needs it.
    444: [material(800035), material(850015), blue(50)],
    445: [pink(50), item(SCROLL, 50), item(FINE_BOOK, 1)],
    446: [material(800205), item(TICKET, 10), blue(50)],
    447: [decoration(1020704), item(PENCIL, 20), blue(100)],
    448: [material(800045), material(800075), chips(20006, 40)],
    449: [pink(50), item(BEST_DOG_TOY, 5), item(BEST_CAT_TOY, 5)],
    450: [material(800165), chips(20015, 60), ad_coins(200)],
    451: [pink(50), item(SCROLL, 50), item(FINE_BOOK, 1)],
    452: [pink(100), item(FINE_BOOK, 2), blue(50)],
    453: [material(800125), chips(20021, 60), clovers(100)],
    454: [pink(50), item(BEST_DOG_TOY, 5), item(BEST_CAT_TOY, 5)],
    455: [item(TICKET, 10), item(FINE_BOOK, 2), item(BASKET, 3)],
    456: [decoration(1020705), item(PENCIL, 20), blue(100)],
    457: [material(800065), chips(20016, 80), blue(50)],
    458: [pink(100), item(SCROLL, 100), item(FINE_BOOK, 1)],
    459: [material(800245), item(FINE_BOOK, 2), blue(50)],
    460: [material(800115), material(850085), chips(20019, 60)],
    461: [pink(50), item(BEST_DOG_TOY, 5), item(BEST_CAT_TOY, 5)],
    462: [pink(100), item(PENCIL, 20), item(BASKET, 3)],
    463: [material(800235), notes_on(20017), blue(50)],
    464: [pink(100), item(SCROLL, 100), item(FINE_BOOK, 1)],
    465: [chips(20003, 40), item(FINE_BOOK, 2), clovers(100)],
    466: [pink(50), item(BEST_DOG_TOY, 10), item(BEST_CAT_TOY, 10)],
    467: [material(800185), chips(20020, 80), item(BASKET, 3)],
    468: [pink(100), item(SCROLL, 100), item(FINE_BOOK, 1)],
    469: [material(800055), item(FINE_BOOK, 2), blue(50)],
    470: [material(800095), chips(20005, 40), blue(50)],
    471: [pink(50), item(BEST_DOG_TOY, 5), item(BEST_CAT_TOY, 5)],
    472: [material(850045), chips(20002, 60), blue(100)],
    473: [decoration(1020706), pink(200), item(FINE_BOOK, 3)],
    490: [material(800195), chips(20022, 80), blue(50)],
    491: [pink(100), item(SCROLL, 100), item(BASKET, 3)],
    492: [pink(300), item(BEST_DOG_TOY, 20), item(BEST_CAT_TOY, 20)],

    # Side missions, which are small and soon expire, and errands beside the main road.
    317: [gold(5000), coins(20), item(DOG_TOY, 1)],
    318: [gold(8000), coins(20), item(CAT_TOY, 1)],
    319: [chips(20005, 5), blue(5), gold(5000)],
    320: [gold(10000), coins(30), blue(5)],
    321: [chips(20002, 10), gold(10000), clovers(5)],
    322: [clovers(20), item(DOG_TOY, 2), item(CAT_TOY, 2)],
    323: [item(TICKET, 1), badges(2), gold(5000)],
    324: [item(WALK, 1), item(NAP, 1), gold(5000)],

    # Daily missions.
    325: [gold(5000), coins(10), blue(5)],
    326: [gold(8000), coins(20), chips(20006, 3)],
    327: [gold(8000), item(PENCIL, 1), chips(20003, 3)],
    328: [chips(20002, 3), chips(20005, 3), item(BOOK, 1)],
    329: [gold(5000), item(CAN, 1)],
    330: [clovers(10), item(DOG_TOY, 1), item(CAT_TOY, 1)],
    331: [ad_coins(20), gold(3000)],
    332: [item(WALK, 1), item(NAP, 1)],

    # Weekly missions.
    333: [item(TICKET, 1), coins(100), gold(50000)],
    334: [item(BOOK, 1), coins(100), gold(50000)],
    335: [item(BASKET, 1), blue(30), gold(30000)],
    336: [item(CORK_TICKET, 1), badges(10), gold(30000)],
    337: [clovers(100), item(CAN, 3)],
    338: [material(850013, 7), item(PENCIL, 5), blue(20)],

    # The first seven days.
    339: [gold(20000), item(TICKET, 1), coins(50)],
    340: [item(BOOK, 1), blue(20), gold(10000)],
    341: [item(CORK_TICKET, 1), badges(10)],
    343: [decoration(1020701), coins(100), gold(30000)],

    # The festival.
    364: [item(58100, 10), gold(20000), coins(50)],
    365: [item(58100, 20), gold(30000), coins(50)],
    366: [item(58100, 20), chips(20002, 20), blue(20)],
    367: [item(58100, 10), item(BASKET, 1), gold(10000)],
    368: [badges(20), item(58100, 30), item(TICKET, 1)],

    489: [clovers(2), gold(1000)],
    629: [item(TICKET, 5), blue(500)],
    630: [item(TICKET, 5), blue(500)],
    635: [item(TICKET, 3), blue(300), gold(300000)],
    10000: [pet(6014), item(TICKET, 5), icon(30001), coins(500), gold(200000)],
    99999: [item(TICKET, 10), blue(100), icon(6001)],

    # Packs sold for money: a chef, a waiter, an opening, a star, better dishes.
    100002: [pet(6013), item(SCROLL, 300), item(CAT_TOY, 30), item(NAP, 10), pink(1000)],
    100003: [pet(6012), item(SCROLL, 300), item(DOG_TOY, 30), item(WALK, 10), pink(1000)],
    100004: [item(TICKET, 10), coins(500), gold(300000)],
    100005: [item(TICKET, 10), badges(100), item(CAN, 20)],
    100006: [item(FINE_BOOK, 5), item(BASKET, 10), material(850015), material(850025), blue(500)],
}

# A recipe of the main road comes with chips for a second slot and the first dishes.
for group in range(301, 317):
    groups[group] += [chips(menu_id, 15) for kind, menu_id, _ in groups[group] if kind == 2]

# Achievements: four ladders of five steps, each with something to show off at the end. The ladders for guests and for
# developed dishes take weeks, and give the recipes that aren't on the main road, the rarest last. Those for pets and recipes
# take days.
STEPS = ([notes_on(menu_id) for menu_id in (20013, 20011, 20001, 20017)] + [decoration(1010712)],
         [notes_on(menu_id) for menu_id in (20018, 20012, 20014, 20022)] + [icon(20020)],
         [item(DOG_TOY, 5), item(CAT_TOY, 5), item(CAN, 10), item(SCROLL, 100), decoration(1020705)],
         [item(BASKET, 1), item(BASKET, 2), item(FINE_BOOK, 1), item(FINE_BOOK, 2), pet(6016)])
for ladder, prizes in enumerate(STEPS):
    for step, prize in enumerate(prizes, 1):
        groups[343 + 5 * ladder + step] = [prize, badges(5 * step), blue(20 * step), gold(10000 * step * step)]

# League ranks from the winner down, then stars from few to many. The rewards are small, as they are paid daily and a small
# town is easily won.
for place, share in enumerate((100, 80, 60, 45, 30, 20, 10, 5)):
    groups[475 + place] = [blue(share), item(TICKET if share >= 80 else CAN, 1), item(BOOK, 1), coins(share),
                           gold(1000 * share)]
for stars in range(1, 7):
    groups[482 + stars] = [blue(10 * stars), item(BOOK, -(-stars // 2)), item(BASKET, 1), coins(30 * stars),
                           gold(10000 * stars)]

for grade in range(1, 17):
    groups[612 + grade] = [blue(20 * grade), gold(10000 * grade)]

# The tiers of the new-server event, by the total that the player has paid.
for tier, scale in enumerate((1, 3, 8, 15, 25, 45)):
    best = (item(BOOK, 2), recipe(20011), skin(600103), pet(6006), recipe(20017), pet(6016))[tier]
    groups[10001 + tier] = [best, item(TICKET, scale), item(SCROLL, 20 * scale), gold(50000 * scale)]

# The business contest. The golden ladle can be worn until the next contest.
for place, share in enumerate((100, 80, 60, 40, 20, 10, 5)):
    prize = icon(30002, 7) if place < 3 else item(CAN, 2)
    groups[10007 + place] = [prize, blue(5 * share), item(TICKET, -(-share // 20)), coins(5 * share),
                             gold(3000 * share)]

write("reward", ({"reward_id": group, "reward_type": kind, "item_id": item_id, "number": number, "range": 0, "rate": 10000}
                 for group, entries in sorted(groups.items()) for kind, item_id, number in entries))
