#!/usr/bin/env python3
"""Writes res/lang/*.words for the Japanese and Chinese catalogues: the words that a line break should not split.

They are Chinese words, and Japanese phrases with the particles that end them. Texts that are newer than these lists are
broken by simpler rules (engine/text/LineBreaks.cpp). Needs Debian's python3-jieba, python3-mecab and mecab-ipadic-utf8.
"""

import re

import jieba
import MeCab

from translations import ROOT, read_catalogue

LONGEST = 10  # characters; longer words have to be broken anyway
HAN = "々\u3400-\u9fff"
KANA = "ー\u3041-\u30ff"
NUMBERS = "一两二三四五六七八九十几每半"
LEADING = "最更很太不没别跟"  # a line doesn't end with these, nor with NUMBERS
ENDINGS = "了的吗吧呢啊着过们得"  # a line doesn't begin with these
WEEKDAY = "[每上下本]?周[一二三四五六日末]"


def chinese(run):
    words = list(jieba.cut(run, HMM=False))
    phrase = ""
    for word, after in zip(words, [*words[1:], "."]):
        phrase += word
        if word not in NUMBERS + LEADING and after not in ENDINGS:
            yield phrase
            phrase = ""
    yield phrase
    yield from words
    yield from re.findall(WEEKDAY, run)


def japanese(run, tagger=MeCab.Tagger("-d /var/lib/mecab/dic/ipadic-utf8")):
    phrase, verb, clings, isDeed = "", 0, False, False
    node = tagger.parseToNode(run)
    while node:
        kind, detail, *_, basic = node.feature.split(",")[:7]
        leads = kind in ("名詞", "動詞", "形容詞", "副詞", "連体詞", "接続詞", "感動詞", "接頭詞")
        if leads and detail not in ("非自立", "接尾") and not clings:
            if isDeed and basic in ("する", "できる"):  # 研究します
                verb = len(phrase)
            else:
                yield from (phrase, phrase[:verb], phrase[verb:])
                phrase, verb = "", 0
        clings = kind in ("接頭詞", "連体詞")  # お客, この店
        isDeed = detail == "サ変接続"
        phrase += node.surface
        node = node.next
    yield from (phrase, phrase[:verb], phrase[verb:])


def texts_of(edition, language):
    """Yields the texts of the catalogue, and those of the tutorial and the terms in the edition's own language."""
    yield from read_catalogue(ROOT / f"res/lang/{edition}.po").values()
    for file in [*(ROOT / "res/data/guide").iterdir(), *(ROOT / "res/terms" / edition).iterdir()]:
        for line in file.read_text(encoding="utf-8").splitlines():
            if bool(re.search(f"[{KANA}]", line)) == (language == "ja"):
                yield line


if __name__ == "__main__":
    for catalogue in (ROOT / "res/lang").glob("*.po"):
        edition = catalogue.stem
        language = re.search(r"Language: ([a-z]*)", catalogue.read_text(encoding="utf-8"))[1]
        if language not in ("zh", "ja"):
            continue  # the language has spaces between its words
        letters, split = (HAN, chinese) if language == "zh" else (HAN + KANA, japanese)
        texts = texts_of(edition, language)
        plain = "\n".join(re.sub("[#*]", "", text) for text in texts)  # without the marks that colour a word
        words = {word for run in re.findall(f"[{letters}]+", plain) for word in split(run)}
        lines = sorted(word for word in words if 1 < len(word) <= LONGEST)
        (ROOT / f"res/lang/{edition}.words").write_text("\n".join(lines) + "\n", encoding="utf-8")
