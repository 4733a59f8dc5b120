#!/usr/bin/env python3
"""Writes GeneralUIall/GeneralUIView_bg_night, whose windows and cars fit the picture of art/looks/skyline.svg."""

from pathlib import Path

FILE = Path(__file__).resolve().parents[2] / "res/layouts/GeneralUIall/GeneralUIView_bg_night.xml"


def grid(left, across, columns, top, bottom, rows):
    return [(left + across * c, top + (bottom - top) * r / (rows - 1)) for r in range(rows) for c in range(columns)]


# Picture, scale and places of each tower's windows. The first tower's last three rows have only the right window.
TOWERS = [
    (1, 1, [place for i, place in enumerate(grid(-94, 14, 3, 15, -71, 28)) if i < 75 or i % 3 == 2]),
    (2, 0.55, grid(-10, 10, 3, 15, -66, 17)),
    (4, 0.7, grid(27, 12, 2, -92, -128, 8)),
    (5, 1, grid(-72, 13, 4, -128, -141, 4)),
    (3, 0.55, grid(68, 10, 3, -9, -65, 12)),
]
CARS = [(-94, -93, -43), (289, -229, -141), (330, -262, -141), (110, -79, 38), (172, -121, 38), (234, -163, 38),
        (-150, -139, -43), (297, -206, 38), (359, -248, 38), (421, -290, 38)]


def effect(name, file, play, place):
    return f'<Armature name="ArmatureNode_{name}" {place} src="TX/{file}/{file}.ExportJson" play="{play}"/>'


windows = [(picture, scale, place) for picture, scale, places in TOWERS for place in places]
lines = [
    '<Image name="Sprite_bg_night" scale="1.18" src="UI/MainUI/main_baseMap_night.jpg"/>',
    '<Node name="Node_houseLight">',
    *(f'  <Image name="Sprite_light_{n:03}" at="{x} {y:.1f}" scale="{scale}" src="UI/MainUI/main_baseMap_light_{picture:02}.png"/>'
      for n, (picture, scale, (x, y)) in enumerate(windows, 1)),
    '</Node>',
    '<Node name="Node_carLight">',
    *("  " + effect(f"carLight_{n:02}", "TX_mainUI_carLight", "cd", f'at="{x} {y}" rotation="{turn}"')
      for n, (x, y, turn) in enumerate(CARS, 1)),
    '</Node>',
    effect("laserLight_01", "TX_mainUI_light", "L1", 'at="0 0"'),
    effect("laserLight_02", "TX_mainUI_light", "L2", 'at="-113 -20"'),
    '<Image name="Sprite_snow" at="0 -155" scale="1.18" src="UI/MainUI/main_baseMap_night_snow.png"/>',
    '<Particles name="Particle_star" at="0 188" src="TX/TX_main_star/xingixng.plist"/>',
]
FILE.write_text('<!-- Written by tools/scripts/night_city_layout.py. -->\n<Node name="Node">\n'
                + "".join(f"  {line}\n" for line in lines) + "</Node>\n")
