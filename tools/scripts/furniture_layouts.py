#!/usr/bin/env python3
"""Writes the templates that furniture, floor ornaments and the door are drawn from: MainUI/furnture and MainUI/others.

(0, 0) is the back corner of a template's first cell. x counts the cells to the lower right, y those to the lower left;
each step is 40 x 20 units. `prop_layer` has the pictures, and the places for people and dishes; `judge_layer` has the
cells. Later items in a list are drawn over earlier ones.
"""

from pathlib import Path

FOLDER = Path(__file__).resolve().parents[2] / "res" / "layouts" / "MainUI"
ART = "UI/decoration/"


def tag(kind, name, at=None, inside=(), **more):
    values = {"name": name} | ({"at": "%g %g" % at} if at else {}) | more
    head = "<" + " ".join([kind] + [f'{key}="{value}"' for key, value in values.items()])
    if not inside:
        return [head + "/>"]
    return [head + ">"] + ["  " + line for part in inside for line in part] + [f"</{kind}>"]


def image(name, at, size, src, inside=(), **more):
    return tag("Image", name, at, inside, size="%g %g" % size, src=src, **more)


def place(name, *at):
    """A node to which the game adds a figure or a dish."""
    return tag("Node", name, at)


def places(name, spots):
    return [place(f"{name}{number}", *at) for number, at in spots.items()]


def cells(wide, long, people=(), shift=lambda x: (0, 0)):
    """The cells of a footprint. Cells with people in them get two numbers, whose values the map sets."""
    marks = [tag("Text", f"Text_{name}", (40, y), font="SIMHEI.TTF", fontsize=14, text=0)
             for name, y in (("hj", 28), ("ss", 12))]
    return [image(f"judge_{x}_{y}", (40 * (x - y - 1) + shift(x)[0], -20 * (x + y) + shift(x)[1]), (80, 40),
                  ART + "judge0.png", marks if (x, y) in people else (), anchor="0 0")
            for x in range(1, wide + 1) for y in range(1, long + 1)]


def write(name, parts):
    (FOLDER / name).with_suffix(".xml").write_text("\n".join(tag("Node", "Node", inside=parts)) + "\n")


def template(name, pictures, footprint, at=None):
    write(name, [tag("Node", "prop_layer", at, pictures), tag("Node", "judge_layer", inside=footprint)])


# ---- tables ----

def seat(number, chair, sitter, art, armrest="Default/ImageFile.png"):
    """A seat behind the table: the guest is drawn between the chair and its armrest."""
    return [image(f"Image_chair{number}_1", chair, (53, 75), f"{ART}table/{art}/{art}-3.png"),
            place(f"pos_node{number}", *sitter),
            image(f"Image_chair{number}_2", chair, (53, 75), armrest)]


def near_seat(number, chair, sitter, art):
    """A seat in front of the table: the guest is drawn between the seat and its back."""
    return [image(f"Image_chair{number}_1", chair, (54, 62), f"{ART}table/{art}/{art}-1.png"),
            place(f"pos_node{number}", *sitter),
            image(f"Image_chair{number}_2", chair, (54, 62), f"{ART}table/{art}/{art}-2.png")]


def table(at, size, art, dishes, **more):
    return image("Image_table", at, size, f"{ART}table/{art}/{art}.png",
                 places("pos_menu", dict(enumerate(dishes, 1))), **more)


template("furnture/Node_table1", [
    *seat(1, (-3.9, 1.6), (-7.3, -10.9), 101020101),
    table((-40, -25.5), (71, 69), 101020101, [(35.4, 53)]),
], cells(1, 2, [(1, 1)]))

chair, sitter, back = near_seat(1, (-40, -29), (-35.4, -35.6), 101020101)
template("furnture/Node_table2", [
    chair,
    table((0, -8.5), (71, 69), 101020101, [(35.5, 53)]),
    sitter,
    back,
], cells(1, 2, [(1, 2)]))

template("furnture/Node_table_for_2", [
    *seat(1, (0, -5), (-6, -15.4), 101020201),
    table((-63.9, -36.4), (126, 92), 101020201, [(46.3, 73), (80.7, 56)], flip="x"),
    *near_seat(2, (-120, -69), (-117.3, -75.3), 101020201),
], cells(1, 4, [(1, 1), (1, 4)]))

template("furnture/Node_table_for_4", [
    *seat(1, (0, -5), (-3.7, -16.4), 101020301),
    *seat(2, (40, -25), (35, -37), 101020301),
    table((-40, -49.1), (156, 117), 101020301, [(77.5, 92.6), (43.2, 75.5), (111.4, 76), (77.6, 57.5)], flip="x"),
    *near_seat(3, (-120, -69), (-117.4, -78.1), 101020301),
    *near_seat(4, (-80, -89), (-78.3, -95.5), 101020301),
], cells(2, 4, [(x, y) for x in (1, 2) for y in (1, 4)]))

template("furnture/Node_table_for_8", [
    *seat(1, (0, -5), (-3.5, -15.8), 101020205, f"{ART}table/101020205/101020205-4.png"),
    *seat(2, (40, -25), (36, -35.3), 101020401),
    *seat(3, (80, -45), (76.5, -58.6), 101020401),
    *seat(4, (120, -65), (116, -76.2), 101020401),
    table((5.5, -71.1), (239, 156), 101020401, [(85.8, 128), (120.4, 109.9), (153.5, 93), (188.5, 76),
                                                (51.6, 110.6), (85.3, 93.2), (120.6, 75.4), (153.6, 57.6)]),
    *near_seat(5, (-120, -69), (-120, -75.3), 101020205),
    *near_seat(6, (-80, -89), (-79.2, -95.9), 101020401),
    *near_seat(7, (-40, -109), (-39, -116.8), 101020401),
    *near_seat(8, (0, -129), (1.6, -136.8), 101020401),
], cells(4, 4, [(x, y) for x in range(1, 5) for y in (1, 4)]))

# ---- checkouts: the cashier is drawn behind the desk, or in front of it if the desk is seen from behind ----

desk = ART + "checkout/101030101/101030101"
template("furnture/Node_checkout1", [
    place("cash_pos", 2.8, -28.8),
    image("Image_table", (-18.8, -27.6), (139, 125), desk + ".png", scale="-1 1"),
], cells(2, 2, [(1, 1)], lambda x: (0.22, -0.12)), at=(0.7, -1))
template("furnture/Node_checkout2", [
    image("Image_table", (18.8, -5.5), (139, 125), desk + "-1.png"),
    place("cash_pos", -20.7, -43.6),
], cells(2, 2, [(1, 2)], lambda x: (0.22, -0.12)), at=(0.3, 3.6))


# ---- stoves: the cook is drawn between the stove's body and its front; both have places for dishes ----

def stove(size, footprint, cook, at, body, dishes_behind, front, dishes_before, extent, layer=None, **more):
    art = f"{ART}health/101040{size}01/101040{size}01"
    template(f"furnture/Node_hearth{size}", [
        image("Image_table", body, extent, art + ".png", places("pos_menu", dishes_behind), **more),
        place("pos_node", *at),
        image("Image_chair1", front, extent, art + "-1.png", places("pos_menu", dishes_before), **more),
    ], cells(*footprint, [cook], lambda x: [(0.22, 0.22), (-0.15, 0.35), (-0.84, 0.54)][x - 1]), layer)


stove(1, (1, 3), (1, 2), (-45.2, -27.2),
      (-41.7, -22.6), {},
      (-40.8, -22.7), {1: (51.5, 72)},
      (187, 139), layer=(2.3, 1.8))
stove(2, (2, 3), (2, 2), (1.7, -49.5),
      (-20.5, -39.4), {3: (94, 141.6), 4: (50.3, 121.1)},
      (-20.8, -39.2), {1: (170.9, 97.7), 2: (131.2, 79.2)},
      (229, 168), flip="x")
stove(3, (3, 3), (2, 2), (0.9, -49.3),
      (-1.9, -43.3), {6: (154.4, 165.8), 7: (114.1, 149.7)},
      (-1.8, -43.1), {1: (74.2, 127.8), 2: (114.9, 109.4), 3: (154.6, 90.2), 4: (192.9, 108.4), 5: (229.5, 127.3)},
      (303, 204))

# ---- door and wallpaper ----

door = ART + "door/101080101/101080101"
write("furnture/Node_door", [
    image("Image_door_1", (28.5, 96.7), (60, 201), door + "-1.png", skew="0 180"),
    image("Image_door", (24.7, 117.6), (60, 201), door + "-2.png", flip="x", skew="0 180"),
    image("Image_door_2", (24.6, 110.1), (60, 201), door + "-3.png", skew="0 180"),
])
for side in (1, 2):
    write(f"furnture/Node_wall{side}", [image("Image_table", (0, 0), (46, 194), f"{ART}1/101050101-{side}.png")])


# ---- floor ornaments: the second of each pair is for directions 3 and 4 ----

def ornament(name, footprint, at, size, src, fence=None, **more):
    pieces = [image(f"Image_{y + 1}", (-40 * y, -40 - 20 * y), (80, 79),
                    f"{ART}flooring/101070901/101070901-{fence}.png", anchor="0.5 0", **more)
              for y in range(footprint[1] if fence else 0)]
    template("others/flooring" + name, [image("Image_table", at, size, src, anchor="0.5 0"), *pieces],
             cells(*footprint))


def art(name):
    return f"{ART}flooring/{name}.png"


anything = "Default/ImageFile.png"
ornament("1_1", (1, 1), (0, -40), (80, 79), art("101071001/101071001-2"))
ornament("1_21", (1, 2), (-20, -60), (120, 129), art("104070401/104070401"), fence=1)
ornament("1_22", (1, 2), (-20, -60), (120, 129), art("104070401/104070401"), fence=2, flip="x")
for variant in (1, 2):
    ornament(f"1_3{variant}", (1, 3), (-40, -73), (120, 180), anything, fence=variant)
    ornament(f"2_2{variant}", (2, 2), (0, -80), (160, 143), art("103070501/103070501"))
    ornament(f"2_3{variant}", (2, 3), (-30, -90), (108, 97), anything)
    ornament(f"3_3{variant}", (3, 3), (0, -120), (221, 147), art("103070701/103070701"))
    ornament(f"3_4{variant}", (3, 4), (-20, -140), (222, 140), anything)
    ornament(f"4_4{variant}", (4, 4), (0, -160), (320, 201), ART + "104071101.png")
ornament("3_51", (3, 5), (-36.7, -164.4), (320, 217), art("103071001/103071001"))
ornament("3_52", (3, 5), (-37.8, -164.5), (320, 166), art("101071101/101071101-1"))
ornament("5_51", (5, 5), (-1.4, -200), (399, 230), art("103071101/103071101"))
ornament("5_52", (5, 5), (0, -200), (399, 276), art("101071201/101071201-2"))
