#!/usr/bin/env python3
"""Writes st_res_theme.json: each decoration set at set levels 1 to 15. No level gives a bonus yet."""

import json
from pathlib import Path

THEMES = {
    "꼬리작은주방": "작아도 있을 건 다 있는, 꼬리마을 첫 식당이에요.",
    "달빛정원": "지붕 대신 달을 얹은 식당이에요. 비 오는 날은 운치래요.",
}

rows = [{"theme_id": theme, "theme_name": name, "theme_desc": text, "suit_lvl": level,
         "suit_type1": 1, "suit_type2": 2, "suit_type3": 3, "value1": 0, "value2": 0, "value3": 0}
        for theme, (name, text) in enumerate(THEMES.items(), 1) for level in range(1, 16)]
lines = ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows)
(Path(__file__).parent.parent / "st_res_theme.json").write_text(f"[\n{lines}\n]\n", encoding="utf-8")
