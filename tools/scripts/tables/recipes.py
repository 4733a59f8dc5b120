#!/usr/bin/env python3
"""Writes st_menu.json and st_menu_material.json: the recipes, their materials, and the price of each dish.

Each recipe is an entry in RECIPES; its grades and prices follow from its quality, its attributes and the units it takes."""

from tables import write

GRADES = ("c", "b", "a", "s", "ss", "sss", "add7", "add8", "add9", "add10", "add11")
LABELS = ("C급", "B급", "A급", "S급", "특급")
CUISINES = ("한식", "분식", "양식", "해산물", "디저트", "캠핑", "명절")

# Main materials: name, and gold per unit. A material's place in the list is its group.
MATERIALS = (
    ("양파", 5), ("소고기", 25), ("쌀", 5), ("밀가루", 5), ("감자", 5), ("당근", 5), ("배추", 5),
    ("토마토", 6), ("콩", 5), ("치즈", 10), ("우유", 6), ("버터", 8), ("닭고기", 12), ("돼지고기", 12),
    ("생선", 12), ("새우", 14), ("꿀", 10), ("딸기", 8), ("사과", 7), ("달걀", 10), ("팥", 6),
    ("어묵", 7), ("바닷가재", 15), ("마늘", 5), ("고추", 6), ("옥수수", 5), ("빵", 6), ("버섯", 8),
)

# Seasonings: colour, smell, taste, quantity, shape; then sour, sweet, bitter, spicy, salty, fresh.
SEASONINGS = (
    ("설탕", (1, 1, 2, 0, 1), (0, 2, 0, 0, 0, 0)),
    ("소금", (0, 1, 2, 1, 1), (0, 0, 0, 0, 2, 0)),
    ("식초", (1, 2, 1, 0, 1), (2, 0, 0, 0, 0, 0)),
    ("간장", (2, 1, 1, 0, 1), (0, 0, 0, 0, 1, 1)),
    ("고춧가루", (2, 1, 1, 0, 1), (0, 0, 0, 2, 0, 0)),
    ("후추", (1, 2, 1, 0, 1), (0, 0, 0, 1, 0, 0)),
    ("육수", (0, 1, 2, 1, 1), (0, 0, 0, 0, 0, 2)),
    ("허브", (1, 2, 1, 0, 1), (1, 0, 0, 0, 0, 1)),
)

# For each quality: seconds to cook, chips to learn it, break_num, the score of grade b, prices of grades b to add9.
# A plain dish has grade a, whose price pays for its materials and the wages of the first teams.
QUALITIES = {
    1: (7, 5, 5, -1800, (20, 120, 240, 300, 370, 450, 540, 650)),
    2: (8, 10, 10, -2000, (35, 140, 290, 370, 460, 560, 680, 840)),
    3: (9, 20, 15, -2250, (55, 160, 360, 475, 585, 720, 885, 1110)),
    4: (10, 50, 20, -2500, (72, 180, 430, 580, 710, 880, 1090, 1380)),
    5: (12, 80, 25, -3000, (90, 225, 520, 700, 860, 1070, 1330, 1690)),
}

# Scores of grades ss to add9 for the two dishes against which everything else was balanced.
LADDERS = {20001: (1490, 2095, 2680, 3265, 3850), 20002: (757, 972, 1183, 1393, 1604)}

# The tutorial improves this dish before the first guest comes, and shows how much the price rises.
PLAIN_PRICES = {20002: 50}

# Cuisine, name, quality, attributes, tastes, materials, description; the first is 20001.
RECIPES = (
    (1, "버섯전골", 4, (163, 165, 210, 214, 173), (1, 3, 0, 0, 3, 5), {"버섯": 5, "소고기": 2},
     "버섯을 산처럼 쌓아 끓여요. 산사태는 국자로 막아요."),
    (1, "간장계란밥", 1, (122, 107, 121, 103, 99), (0, 2, 0, 0, 5, 4), {"쌀": 3, "달걀": 1},
     "간장 한 바퀴, 달걀 하나. 자다가도 벌떡 일어나는 맛이에요."),
    (1, "주먹밥", 1, (96, 98, 112, 128, 104), (0, 1, 0, 0, 4, 4), {"쌀": 2, "당근": 1, "달걀": 1},
     "꾹꾹이로 뭉친 밥이에요. 고양이 셰프가 제일 잘해요."),
    (1, "닭다리구이", 3, (150, 176, 172, 178, 136), (0, 1, 0, 2, 4, 5), {"닭고기": 3, "마늘": 2, "감자": 1},
     "겉은 바삭, 속은 촉촉. 뼈는 직원들이 서로 치우겠대요."),
    (1, "된장찌개", 1, (98, 131, 126, 112, 93), (0, 0, 1, 1, 5, 5), {"콩": 2, "감자": 1, "배추": 1},
     "보글보글 소리가 나면 온 골목이 밥때인 줄 알아요."),
    (2, "라면", 1, (104, 124, 122, 108, 86), (0, 0, 0, 4, 5, 4), {"밀가루": 2, "배추": 1, "달걀": 1},
     "꼬들꼬들 한 그릇. 한 입만 달라는 손님을 조심하세요."),
    (2, "소떡소떡", 2, (148, 132, 150, 118, 134), (1, 4, 0, 4, 3, 3), {"쌀": 2, "돼지고기": 1, "어묵": 1, "고추": 1},
     "소시지, 떡, 소시지, 떡. 순서가 틀리면 양치기 개가 고쳐요."),
    (2, "길거리토스트", 2, (128, 142, 146, 150, 106), (1, 4, 0, 0, 3, 3), {"빵": 2, "배추": 2, "달걀": 1},
     "설탕을 솔솔 뿌려 종이에 쏙. 등굣길 지각의 범인이에요."),
    (2, "군만두", 2, (126, 138, 148, 140, 112), (1, 0, 0, 1, 4, 5), {"밀가루": 2, "배추": 2, "돼지고기": 1},
     "바닥은 바삭, 등은 촉촉. 서비스로 달라는 말은 참아 주세요."),
    (3, "토마토파스타", 2, (150, 134, 144, 126, 138), (4, 2, 0, 0, 3, 5), {"밀가루": 2, "토마토": 2, "양파": 1},
     "후루룩 먹으면 하얀 털에 증거가 남아요."),
    (3, "수제버거", 3, (158, 152, 176, 188, 146), (2, 2, 0, 1, 4, 4), {"빵": 2, "토마토": 2, "소고기": 1, "양파": 1},
     "한 층 한 층 손으로 쌓았어요. 입이 작으면 눌러서 드세요."),
    (3, "페퍼로니피자", 3, (172, 168, 174, 170, 144), (2, 1, 0, 2, 5, 4),
     {"밀가루": 2, "치즈": 2, "토마토": 1, "돼지고기": 1},
     "늘 한 조각이 먼저 사라져요. 콧등에 치즈 묻은 직원을 찾아요."),
    (3, "팬케이크", 2, (134, 148, 142, 128, 136), (0, 5, 0, 0, 2, 2), {"밀가루": 2, "우유": 1, "달걀": 1, "꿀": 1},
     "버터가 미끄럼을 타기 시작하면 지금이에요. 포크를 드세요."),
    (4, "모둠초밥", 4, (204, 158, 206, 166, 218), (4, 2, 0, 1, 3, 5), {"쌀": 3, "생선": 2, "새우": 2},
     "고양이 손님들이 눈을 감고 드세요. 깨우지 마세요."),
    (4, "왕새우튀김", 3, (168, 150, 178, 140, 172), (1, 1, 0, 0, 4, 5), {"새우": 3, "밀가루": 2, "달걀": 1},
     "꼬리가 제일 바삭해요. 손님 앞에서는 작게 말해 주세요."),
    (4, "바다도시락", 4, (198, 162, 186, 206, 196), (1, 4, 0, 0, 4, 5), {"쌀": 3, "생선": 2, "달걀": 1, "당근": 1},
     "칸마다 바다가 한 숟갈씩 들었어요. 소풍은 창가 자리로 가요."),
    (4, "바닷가재찜", 5, (258, 214, 246, 196, 232), (1, 1, 0, 1, 4, 7), {"바닷가재": 4, "버터": 2, "마늘": 2},
     "집게발과 먼저 악수하고 드세요. 큰맘 먹은 날의 요리예요."),
    (5, "딸기빙수", 2, (156, 112, 140, 132, 164), (2, 6, 0, 0, 2, 2), {"딸기": 2, "우유": 2, "팥": 1},
     "딸기 눈이 소복이 쌓였어요. 머리가 찡하면 이마를 꾹 누르세요."),
    (5, "버터와플", 3, (148, 182, 168, 136, 154), (0, 4, 0, 0, 3, 2), {"밀가루": 2, "버터": 2, "우유": 1, "달걀": 1},
     "칸마다 버터가 고여요. 어느 칸부터 먹을지가 제일 큰 고민이에요."),
    (5, "딸기케이크", 4, (206, 170, 194, 156, 224), (2, 6, 0, 0, 2, 2), {"딸기": 3, "밀가루": 2, "우유": 1, "달걀": 1},
     "딸기는 맨 처음일까요, 맨 끝일까요. 식당이 둘로 갈렸어요."),
    (5, "구름컵케이크", 3, (176, 146, 164, 122, 190), (0, 7, 0, 0, 2, 2), {"밀가루": 3, "버터": 1, "우유": 1, "달걀": 1},
     "크림을 구름만큼 올렸어요. 코부터 닿는 건 어쩔 수 없어요."),
    (5, "황금사과파이", 5, (238, 252, 240, 208, 226), (3, 6, 1, 0, 2, 3), {"사과": 4, "밀가루": 2, "버터": 1, "꿀": 1},
     "제일 볕 좋은 가지의 사과로 구워요. 창가에서 식히면 없어져요."),
    (6, "통갈비구이", 4, (168, 208, 204, 226, 148), (0, 2, 1, 2, 5, 5), {"돼지고기": 4, "감자": 2, "옥수수": 1},
     "모닥불에 천천히 구워요. 뼈는 꼭 두고 가 주세요, 꼭이요."),
    (7, "꿀약과", 3, (154, 158, 172, 136, 180), (0, 7, 1, 0, 2, 2), {"밀가루": 3, "꿀": 2, "쌀": 1},
     "꿀에 하룻밤 재워요. 옆에서 같이 잠든 직원은 깨워 주세요."),
)

GROUP = {name: group for group, (name, _) in enumerate(MATERIALS, 1)}
COST = dict(MATERIALS)


def ladder(menu_id, total, units):
    """Returns the scores of grades ss to add9: five even steps up to the best possible materials and seasonings."""
    top = total * (1 + 0.46 * units)
    return LADDERS.get(menu_id) or tuple(round(total + (top - total) * step / 5) for step in range(1, 6))


def recipe(menu_id, cuisine, name, quality, attributes, tastes, materials, text):
    seconds, chips, break_num, b_score, prices = QUALITIES[quality]
    prices = (prices[0], PLAIN_PRICES.get(menu_id, prices[1]), *prices[2:])
    total, units = sum(attributes), sum(materials.values())
    assert 2 * sum(COST[m] * n for m, n in materials.items()) <= prices[1], f"{name} costs more than half its price"

    row = {"menu_id": menu_id, "menu_name": name, "menu_quality": quality,
           "cuisine": cuisine, "cuisine_name": CUISINES[cuisine - 1],
           "colza": 0, "colza_name": "0", "veg": 0, "veg_name": "0", "menu_desc": text, "menu_info": seconds}
    row |= zip(("color", "smell", "taste", "quantity", "shape"), attributes)
    row |= zip(("sour", "sweet", "bitter", "spicy", "sault", "fresh"), tastes)
    slots = [(800001 + 10 * GROUP[m], GROUP[m], n) for m, n in materials.items()]
    slots += [(0, 0, 0)] * (8 - len(slots))
    for column, cells in zip(("prop{}", "group_id{}", "prop{}_num"), zip(*slots)):
        row |= {column.format(slot): cell for slot, cell in enumerate(cells, 1)}
    scores = (-99999, b_score, total, total + 100, *ladder(menu_id, total, units), 99998, 99999)
    for grade, price, score in zip(GRADES, (1, *prices, 1, 1), scores):
        row |= {f"{grade}_price": price, f"{grade}_score": score}
    return row | {"cost": 1, "chip_cost1": 10, "chip_cost2": 15, "chip_cost3": 20, "chip_cost4": 25,
                  "break_num": break_num, "menu_chip_id": menu_id + 39000, "menu_chip_num": chips}


def material(first_id, icon, group, kind, name, cost, attributes=(0,) * 5, tastes=(0,) * 6):
    """Yields the five qualities of one material. Better seasonings have a stronger colour, smell and taste."""
    for better, label in enumerate(LABELS):
        color, smell, taste, size, model = attributes
        if kind == 2:
            color, smell, taste = color + better, smell + better, taste + better
        row = {"config_id": first_id + better, "icon_id": icon, "group_id": group, "type": kind, "quality": better + 1,
               "name": f"{name}·{label}", "color": color, "smell": smell, "taste": taste, "size": size, "model": model}
        row |= zip(("sour", "sweet", "bitter", "spicy", "sault", "fresh"), tastes)
        yield row | {"cost": cost * (better + 1)}


write("menu", [recipe(menu_id, *line) for menu_id, line in enumerate(RECIPES, 20001)])
write("menu_material",
      [row for k, (name, cost) in enumerate(MATERIALS, 1)
       for row in material(800001 + 10 * k, 80000 + k, k, 1, name, cost)]
      + [row for k, (name, attributes, tastes) in enumerate(SEASONINGS, 1)
         for row in material(850001 + 10 * k, 85000 + k, 5000 + k, 2, name, 5, attributes, tastes)])
