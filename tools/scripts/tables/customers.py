#!/usr/bin/env python3
"""Writes st_customer.json: what the guests of each type ask for.

Each chapter has five types, each a little more demanding than the one before."""

from tables import write

CHAPTERS = 13
COMFORT = (34, 37, 40, 44, 47)
DISH = ("color", "smell", "taste", "quantity", "shape")


def fifth_up(value):
    return -(-value // 5)


def row(chapter, step):
    values = {
        "environment": 20 + 8 * (chapter - 1) + 2 * step,
        "comfort": COMFORT[step] + 13 * (chapter - 1),
        "wait": 12 + (chapter - 1) + step,
    }
    values.update({name: 60 + 10 * (chapter - 1) + 5 * step for name in DISH})
    cells = {"customer_type_id": 5 * (chapter - 1) + step + 1}
    for name, value in values.items():
        cells[f"{name}_require"] = value
        cells[f"{name}_require_float"] = value // 5 if name == "wait" else fifth_up(value)
    return cells


write("customer", (row(chapter, step) for chapter in range(1, CHAPTERS + 1) for step in range(5)))
