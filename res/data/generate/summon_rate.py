#!/usr/bin/env python3
"""Writes st_summon_rate.json, the published chances, from the weights in st_summon.json.

Reward pools 1001 to 1005 hold the pets of quality 1 to 5; the pets of a quality share its chance evenly."""

import json
from pathlib import Path

DATA = Path(__file__).parent.parent


def load(name):
    return json.loads((DATA / f"st_{name}.json").read_text(encoding="utf-8"))


def cell(percent):
    return f"{percent:.2f}".rstrip("0").rstrip(".")


pets = load("pet")
rows = []
for entry in load("summon"):
    if entry["weight"] == 0:
        continue
    quality = entry["rewardpool_id"] - 1000
    drawn = [pet["pet_id"] for pet in pets if pet["quality"] == quality]
    for pet in drawn:
        rows.append({
            "summon_id": entry["summonpool_id"],
            "quality": quality,
            "quality_rate": entry["weight"],
            "pet_id": pet,
            "rate": cell(entry["weight"] / len(drawn)),
        })

lines = ",\n".join(json.dumps(r, ensure_ascii=False) for r in rows)
(DATA / "st_summon_rate.json").write_text(f"[\n{lines}\n]\n", encoding="utf-8")
