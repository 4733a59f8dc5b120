"""Reads and writes static tables: a JSON array with one row per line."""

import json
from pathlib import Path

DATA = Path(__file__).parents[3] / "res" / "data"


def read(name):
    return json.loads((DATA / f"st_{name}.json").read_text(encoding="utf-8"))


def write(name, rows):
    lines = ",\n".join(json.dumps(row, ensure_ascii=False) for row in rows)
    (DATA / f"st_{name}.json").write_text(f"[\n{lines}\n]\n", encoding="utf-8")
