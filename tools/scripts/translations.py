#!/usr/bin/env python3
"""Keeps the catalogues in res/lang/ in step with the Korean texts.

    translations.py           lists texts without a translation; fails if the placeholders or colour marks of a
                              translation differ from those of its text
    translations.py update    adds new texts to each catalogue, for a translator to fill in, and removes unused ones

If a text changes, its translation is kept below the old text and marked "#, fuzzy", and counts as missing. Correct it if
it no longer fits, then delete that line. If only the msgid of an entry was rewritten, by search and replace, the
translation counts as missing as well.

If a caption has two meanings, an art book can have its own translation: an entry with a msgctxt such as "UI/menuUI".
"""

import difflib
import json
import re
import subprocess
import sys
from pathlib import Path
from typing import NamedTuple
from xml.etree import ElementTree

ROOT = Path(__file__).resolve().parents[2]
HANGUL = re.compile("[가-힣]")
QUOTED = r'"(?:[^"\\\n]|\\.)*"'
MARKS = re.compile(re.search(r'R"\((.+)\)"', (ROOT / "tools/source/publish/Marks.h").read_text())[1])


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
    """Returns each Korean text, without a context, and the first file that contains it."""
    found = {}
    for pattern, read in SOURCES:
        for file in sorted(ROOT.glob(pattern)):
            for text in read(file.read_text(encoding="utf-8")):
                if HANGUL.search(text):
                    found.setdefault(("", text), file.relative_to(ROOT).as_posix())
    return found


class Entry(NamedTuple):
    translation: str = ""
    is_open: bool = False
    former: str = ""  # the text that was translated, if it has changed since


def entries_of(content):
    """Returns the entries of a catalogue, by context and text."""
    pattern = (rf"(?m)^((?:#.*\n)*)(?:msgctxt ({QUOTED})\s*)?"
               rf"msgid ((?:{QUOTED}\s*)+)msgstr ((?:{QUOTED}\s*)+)")
    return {(unquoted(context), unquoted(text)):
            Entry(unquoted(translation), bool(re.search("(?m)^#,.*fuzzy", notes)),
                  unquoted("".join(re.findall(r"(?m)^#\| msgid (.*)", notes))))
            for notes, context, text, translation in re.findall(pattern, content)}


def read_catalogue(file):
    """Returns the translations by context and text. A fuzzy one counts as empty, as it does in the game."""
    return {key: "" if entry.is_open else entry.translation
            for key, entry in entries_of(file.read_text(encoding="utf-8")).items()}


def published(file):
    """Returns the catalogue as it was on main when the current branch began."""
    def git(*words):
        return subprocess.run(["git", *words], cwd=ROOT, capture_output=True, encoding="utf-8").stdout.strip()

    base = git("merge-base", "main", "HEAD") or "HEAD"
    return entries_of(git("show", f"{base}:{file.relative_to(ROOT).as_posix()}"))


def with_changes(file, wanted):
    """Returns the catalogue's entries. A translation whose Korean text has changed since is marked as open."""
    entries, before = entries_of(file.read_text(encoding="utf-8")), published(file)
    gone = {entry.translation: text for (context, text), entry in before.items()
            if (context, text) not in entries and entry.translation}
    for key, entry in entries.items():
        if key in before and not entry.is_open:
            entries[key] = Entry(entry.translation)
        elif not entry.former and entry.translation in gone:
            entries[key] = Entry(entry.translation, True, gone[entry.translation])

    unused = {text: entry for (context, text), entry in entries.items()
              if text and not context and (context, text) not in wanted and entry.translation}
    for key in wanted.keys() - entries.keys():
        for text in difflib.get_close_matches(key[1], unused, 1):
            old = unused[text]
            entries[key] = Entry(old.translation, True, old.former if old.is_open else text)
    return entries


def in_contexts(translations):
    """Returns the translations for single art books whose book still has the text."""
    return {(context, text): f"art/{context}.art" for context, text in translations
            if context and (book := ROOT / f"art/{context}.art").exists()
            and text in in_book(book.read_text(encoding="utf-8"))}


def write_catalogue(file, entries, wanted):
    def quoted(text):
        return json.dumps(text, ensure_ascii=False)

    def written(key, place):
        context, text = key
        entry = entries.get(key, Entry())
        return (f"#: {place}\n" + ("#, fuzzy\n" if entry.is_open else "") +
                (f"#| msgid {quoted(entry.former)}\n" if entry.former else "") +
                (f"msgctxt {quoted(context)}\n" if context else "") +
                f"msgid {quoted(text)}\nmsgstr {quoted(entry.translation)}\n")

    if ("", "") not in entries:
        sys.exit(f"{file.name} has to begin as the other catalogues do, with its Language")
    head = f'msgid ""\nmsgstr {quoted(entries[("", "")].translation)}\n'
    texts = [written(key, place) for key, place in (wanted | in_contexts(entries)).items()]
    file.write_text("\n".join([head, *texts]), encoding="utf-8")


def check(file, entries, wanted):
    sound = True
    for key, place in (wanted | in_contexts(entries)).items():
        text, entry = key[1], entries.get(key, Entry())
        if entry.is_open:
            print(f"{file.name}: the translation of {text!r} is still that of {entry.former!r} ({place})")
        elif not entry.translation:
            step = "" if key in entries else "; translations.py update adds its entry"
            print(f"{file.name}: no translation of {text!r} ({place}){step}")
        elif MARKS.findall(text) != MARKS.findall(entry.translation):
            print(f"{file.name}: error: the marks of {entry.translation!r} differ from those of {text!r}")
            sound = False
    return sound


if __name__ == "__main__":
    wanted = texts()
    catalogues = {file: with_changes(file, wanted) for file in sorted(ROOT.glob("res/lang/*.po"))}
    if sys.argv[1:] == ["update"]:
        for file, entries in catalogues.items():
            write_catalogue(file, entries, wanted)
    else:
        sys.exit(not all([check(file, entries, wanted) for file, entries in catalogues.items()]))
