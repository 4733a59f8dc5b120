#!/usr/bin/env python3
"""Checks that every include points down. Prints those that don't, and fails. The README tells how to reach upwards."""

import graphlib
import re
import sys
from pathlib import Path

# What each top folder may include, beside itself.
TOP_FOLDERS = {
    "engine": [],
    "proto": ["engine"],
    "rules": ["engine"],
    "server": ["rules", "proto", "engine"],
    "src": ["rules", "proto", "engine"],
}

# The floors of src/, lowest first: folders and files of src/app, without their ending. What is not named is a feature.
FLOORS = {
    "ground": """Shared LoadedModules Way Ways Edition Define DebugLog Language texts QvEventCenter events net TalkData
                 public/ServerTime public/QvFileUtils public/GlobalSchedulerHelper public/text/UTF8String""",
    "state": "DataCenter",
    "toolkit": """public QvWidget SDKCenter MyApp View ScreenLayer LayoutMap QVutil QVutilLog QVutilText IconPath
                  ShaderEffect QvExitTip QvFixEngineBug""",
    "handlers": "models",
    "features": "",
    "scenes": "MainUI Login",
    "tutorial": "CTGuide",
    "start": "main EscapeKey Game GameFolders GlobalHelper QvInit",
}
FLOOR_OF = {name: floor for floor, names in FLOORS.items() for name in names.split()}
HEIGHT = {floor: height for height, floor in enumerate(FLOORS)}


def place(path):
    """The folder or file of src/app that a path belongs to, and its floor."""
    name = re.sub(r"^src/(app/)?|\.\w+$", "", path)
    unit = name if name in FLOOR_OF else name.split("/")[0]
    return unit, FLOOR_OF.get(unit, "features")


def includes(root):
    """Each include of a file of ours: where it stands, the including file, the included one."""
    for top in TOP_FOLDERS:
        for file in sorted((root / top).rglob("*")):
            if file.suffix not in (".h", ".cpp"):
                continue
            source = file.relative_to(root).as_posix()
            for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
                named = re.match(r'\s*#\s*include "(.+)"', line)
                found = named and [path for base in (file.parent, root / "src", root) if (path := base / named[1]).exists()]
                if found:
                    yield f"{source}:{number}", source, found[0].resolve().relative_to(root).as_posix()


def faults(root):
    uses = {}  # feature: {feature that it uses: where}
    for at, source, target in includes(root):
        top, other_top = source.split("/")[0], target.split("/")[0]
        if other_top not in [top, *TOP_FOLDERS[top]]:
            yield f"{at}: {top}/ must not know {target}"
        if not top == other_top == "src":
            continue
        (unit, floor), (other, other_floor) = place(source), place(target)
        if HEIGHT[other_floor] > HEIGHT[floor]:
            yield f"{at}: {unit} ({floor}) reaches up to {target} ({other_floor})"
        elif floor == other_floor == "features" and unit != other:
            uses.setdefault(unit, {}).setdefault(other, at)
    try:
        graphlib.TopologicalSorter(uses).prepare()
    except graphlib.CycleError as error:
        circle = error.args[1][::-1]
        steps = "".join(f"\n  {uses[user][used]}: {user} uses {used}" for user, used in zip(circle, circle[1:]))
        yield "features use each other in a circle:" + steps


if __name__ == "__main__":
    found = list(faults(Path(__file__).resolve().parents[2]))
    sys.exit("\n".join(found) if found else 0)
