#!/usr/bin/env python3
"""Writes st_customer.json: what the guests of each type ask for.

Each chapter has five types of guests, each a little more demanding than the one before."""

from tables import write

CHAPTERS = 13
# Chapters of activities open early. Their guests ask as much as those of chapter 8, who pay about the same.
FIRST_OF_ACTIVITIES, ACTIVITY_DEMANDS = 12, 8
COMFORT = (34, 37, 40, 44, 47)
DISH = ("color", "smell", "taste", "quantity", "shape")


def fifth_up(value):
    return -(-value // 5)


def row(chapter, step):
    demands = ACTIVITY_DEMANDS if chapter >= FIRST_OF_ACTIVITIES else chapter
    values = {
        "environment": 20 + 8 * (demands - 1) + 2 * step,
        "comfort": COMFORT[step] + 13 * (demands - 1),
        "wait": 12 + (demands - 1) + step,
    }
    values.update({name: 60 + 10 * (demands - 1) + 5 * step for name in DISH})
    cells = {"customer_type_id": 5 * (chapter - 1) + step + 1}
    for name, value in values.items():
        cells[f"{name}_require"] = value
        cells[f"{name}_require_float"] = value // 5 if name == "wait" else fifth_up(value)
    return cells


write("customer", (row(chapter, step) for chapter in range(1, CHAPTERS + 1) for step in range(5)))
