#!/usr/bin/env python3
"""Writes st_summon_rate.json, the published chances, from the weights in st_summon.json.

Reward pools 1001 to 1005 hold the pets of quality 1 to 5; the pets of a quality share its chance evenly."""

from tables import read, write


def cell(percent):
    return f"{percent:.2f}".rstrip("0").rstrip(".")


pets = read("pet")
rows = []
for entry in read("summon"):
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

write("summon_rate", rows)
