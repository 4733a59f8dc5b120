#!/usr/bin/env python3
"""Checks that no file includes one of a higher floor. Prints the includes that do, and then fails."""

import graphlib
import re
import sys
from os.path import dirname, normpath
from pathlib import Path

# The folders that each top folder may include, besides itself. The tests may include everything.
TOP_FOLDERS = {
    "engine": [],
    "proto": [],
    "rules": [],
    "server": ["rules", "proto", "engine"],
    "src": ["rules", "proto", "engine"],
    "tools": ["src", "rules", "proto", "engine"],
}
# Of the tools, only tools/month uses the tests' driver.
PLAYER, DRIVER = "tools/source/month/", "tests/support/"

# Where the compiler looks for files that aren't in the folder of the including file.
INCLUDE_PATHS = ["src/", "", "tests/", "tests/support/"]

# The floors of src/, lowest first: folders and files of src/app, without extensions. All that aren't listed are features.
FLOORS = {
    "ground": """Shared LoadedModules Way Ways Edition Define DebugLog Language texts QvEventCenter events net TalkData
                 public/ServerTime public/QvFileUtils public/GlobalSchedulerHelper public/text/UTF8String
                 HotUpdater/Manifest HotUpdater/UpdateFiles""",
    "state": "DataCenter",
    "toolkit": """public QvWidget SDKCenter MyApp View ScreenLayer LayoutMap QVutil QVutilLog QVutilText QVutilTouch
                  IconPath ShaderEffect QvExitTip QvFixEngineBug""",
    "handlers": "models",
    "features": "",
    "scenes": "MainUI Login",
    "tutorial": "CTGuide",
    "start": "main EscapeKey Game GameFolders GlobalHelper QvInit Warmup",
}
FLOOR_OF = {name: floor for floor, names in FLOORS.items() for name in names.split()}
HEIGHT = {floor: height for height, floor in enumerate(FLOORS)}


def place(path):
    """Returns the folder or file of src/app that a path belongs to, and its floor."""
    name = re.sub(r"^src/(app/)?|\.\w+$", "", path)
    unit = name if name in FLOOR_OF else name.split("/")[0]
    return unit, FLOOR_OF.get(unit, "features")


def includes(root):
    """Yields each include of a project file: its file and line, the including file, the included one."""
    sources = {file.relative_to(root).as_posix() for top in [*TOP_FOLDERS, "tests"]
               for file in (root / top).rglob("*.*") if file.suffix in (".h", ".cpp")}
    for source in sorted(sources):
        if source.split("/")[0] not in TOP_FOLDERS:
            continue
        for number, line in enumerate((root / source).read_text(encoding="utf-8").splitlines(), 1):
            if named := re.match(r'\s*#\s*include "(.+)"', line):
                places = (normpath(folder + named[1]) for folder in [dirname(source) + "/", *INCLUDE_PATHS])
                if found := next((place for place in places if place in sources), None):
                    yield f"{source}:{number}", source, found


def faults(root):
    uses = {}  # feature: {feature that it uses: file and line}
    for at, source, target in includes(root):
        top, other_top = source.split("/")[0], target.split("/")[0]
        plays = source.startswith(PLAYER) and target.startswith(DRIVER)
        if other_top not in [top, *TOP_FOLDERS[top]] and not plays:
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
    sys.exit("\n".join([*found, '"Floors" in CONTRIBUTING.md tells what to do instead.']) if found else 0)
