#!/usr/bin/env python3
"""Keeps the catalogues in res/lang/ in step with the Korean texts.

    translations.py           names texts without a translation; fails on a translation whose places for values or
                              colour marks differ from those of its text
    translations.py update    adds the new texts to each catalogue, for a translator to fill in, and drops unused ones

A caption that means two things has a translation of its own for an art book: an entry with the msgctxt "UI/menuUI".
"""

import json
import re
import sys
from pathlib import Path
from xml.etree import ElementTree

ROOT = Path(__file__).parents[2]
HANGUL = re.compile("[가-힣]")
QUOTED = r'"(?:[^"\\\n]|\\.)*"'
MARKS = re.compile(r"%[-+0-9.]*[dsf%]|\{\}|\[[A-Z]+\d*\]|</?c\b[^>]*>")


def unquoted(strings):
    return "".join(json.loads(string) for string in re.findall(QUOTED, strings))


def in_json(content):
    return [json.loads(string) for string in re.findall(QUOTED, content)]


def in_layout(content):
    return [element.get(name, "") for element in ElementTree.fromstring(content).iter()
            for name in ("text", "title", "placeholder")]


def in_book(content):
    return re.findall(r'"([^"\n]*)"', re.sub(r"(?m)^\s*#.*", "", content))


def in_code(content):
    return [unquoted(run) for run in re.findall(rf"//.*|((?:{QUOTED}\s*)+)", content) if HANGUL.search(run)]


SOURCES = [("res/data/*.json", in_json), ("server/**/*.json", in_json), ("res/layouts/**/*.xml", in_layout),
           ("art/**/*.art", in_book), ("server/**/*.cpp", in_code), ("server/**/*.h", in_code),
           ("src/main.cpp", in_code), ("proto/error_message.proto", in_code)]


def texts():
    """Each Korean text, without a context, and the file in which it stands first."""
    found = {}
    for pattern, read in SOURCES:
        for file in sorted(ROOT.glob(pattern)):
            for text in read(file.read_text(encoding="utf-8")):
                if HANGUL.search(text):
                    found.setdefault(("", text), file.relative_to(ROOT).as_posix())
    return found


def read_catalogue(file):
    """By context and text. A fuzzy entry counts as empty, as it does in the game."""
    entry = (rf"(?m)^(#,.*fuzzy.*\n(?:#.*\n)*)?(?:msgctxt ({QUOTED})\s*)?"
             rf"msgid ((?:{QUOTED}\s*)+)msgstr ((?:{QUOTED}\s*)+)")
    return {(unquoted(context), unquoted(text)): "" if fuzzy else unquoted(translation)
            for fuzzy, context, text, translation in re.findall(entry, file.read_text(encoding="utf-8"))}


def in_contexts(translations):
    """Those of the contexts that still have the text."""
    return {(context, text): f"art/{context}.art" for context, text in translations
            if context and (book := ROOT / f"art/{context}.art").exists()
            and text in in_book(book.read_text(encoding="utf-8"))}


def write_catalogue(file, translations, wanted):
    def quoted(text):
        return json.dumps(text, ensure_ascii=False)

    entries = [f'msgid ""\nmsgstr {quoted(translations[("", "")])}\n']
    entries += [f"#: {place}\n" + (f"msgctxt {quoted(context)}\n" if context else "") +
                f"msgid {quoted(text)}\nmsgstr {quoted(translations.get((context, text), ''))}\n"
                for (context, text), place in (wanted | in_contexts(translations)).items()]
    file.write_text("\n".join(entries), encoding="utf-8")


def check(file, translations, wanted):
    sound = True
    for key, place in (wanted | in_contexts(translations)).items():
        text, translation = key[1], translations.get(key)
        if not translation:
            print(f"{file.name}: no translation of {text!r} ({place})")
        elif MARKS.findall(text) != MARKS.findall(translation):
            print(f"{file.name}: error: the marks of {translation!r} differ from those of {text!r}")
            sound = False
    return sound


if __name__ == "__main__":
    wanted, files = texts(), sorted(ROOT.glob("res/lang/*.po"))
    if sys.argv[1:] == ["update"]:
        for file in files:
            write_catalogue(file, read_catalogue(file), wanted)
    else:
        sys.exit(not all([check(file, read_catalogue(file), wanted) for file in files]))
