#!/usr/bin/env python3
"""Writes st_res_theme.json: the set levels 1 to 15 of each decoration set. No level gives a bonus yet."""

from tables import write

THEMES = {
    "꼬리작은주방": "작아도 있을 건 다 있는, 꼬리마을 첫 레스토랑이에요.",
    "달빛정원": "지붕 대신 달을 얹은 레스토랑이에요. 비가 오면 그것도 운치래요.",
}

write("res_theme", ({"theme_id": theme, "theme_name": name, "theme_desc": text, "suit_lvl": level,
                     "suit_type1": 1, "suit_type2": 2, "suit_type3": 3, "value1": 0, "value2": 0, "value3": 0}
                    for theme, (name, text) in enumerate(THEMES.items(), 1) for level in range(1, 16)))
