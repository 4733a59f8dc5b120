#!/usr/bin/env python3
"""Writes st_summon_rate.json, the published chances. They follow from the weights in st_summon.json and
st_reward_pool.json, with which the server draws.

Reward pools 1001 to 1005 have the pets and skins of quality 1 to 5. A skin has its own row, under its id."""

from tables import read, write


def cell(percent):
    return f"{percent:.2f}".rstrip("0").rstrip(".")


entries = [entry for entry in read("summon") if entry["weight"] > 0]
rewards = read("reward_pool")
rows = []
for entry in entries:
    pool = sum(other["weight"] for other in entries if other["summonpool_id"] == entry["summonpool_id"])
    share, rest = divmod(100 * entry["weight"], pool)
    assert rest == 0, "the chance of a quality is published in whole percent"
    drawn = [reward for reward in rewards if reward["pool_id"] == entry["rewardpool_id"] and reward["weight"] > 0]
    for reward in drawn:
        rows.append({
            "summon_id": entry["summonpool_id"],
            "quality": entry["rewardpool_id"] - 1000,
            "quality_rate": share,
            "pet_id": reward["item_id"],
            "rate": cell(share * reward["weight"] / sum(other["weight"] for other in drawn)),
        })

write("summon_rate", rows)
