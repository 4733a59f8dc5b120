#include "engine/text/Catalogue.h"

#include <gtest/gtest.h>

namespace {

const engine::Catalogue catalogue(R"(msgid ""
msgstr ""
"Content-Type: text/plain; charset=UTF-8\n"
"Language: ja\n"

#: a "comment"
msgid "요리"
msgstr "料理"
msgid ""
"첫 줄\n"
"\"둘째\" 줄"
msgstr "一行目\n"
"\"二\"\\"

msgctxt "kitchen"
msgid "요리"
msgstr "調理"

#, fuzzy
msgid "의심"
msgstr "疑"

msgid "빈칸"
msgstr ""

msgid "열린"
msgstr "開

msgid "모르는"
msgstr "\q"

#, fuzzy
#~ msgid "옛날"
#~ msgstr "昔"

stray
msgid "끝"
msgstr "終")");

TEST(Catalogue, TranslatesWhatIsWholeAndLeavesTheRest) {
    EXPECT_EQ(catalogue.language(), "ja");
    EXPECT_EQ(catalogue("요리"), "料理");
    EXPECT_EQ(catalogue("첫 줄\n\"둘째\" 줄"), "一行目\n\"二\"\\");
    EXPECT_EQ(catalogue("끝"), "終");
    for (const char* kept : {"", "의심", "빈칸", "열린", "모르는", "옛날", "요리사"}) EXPECT_EQ(catalogue(kept), kept);
}

TEST(Catalogue, TranslatesWholeStringsOfJson) {
    EXPECT_EQ(catalogue.inJson(R"([{"a": "요리", "b\"": "요리사", "c": "첫 줄\n\"둘째\" 줄"}, "끝)"),
              R"([{"a": "料理", "b\"": "요리사", "c": "一行目\n\"二\"\\"}, "끝)");
    EXPECT_EQ(catalogue.inJson(R"("요리" "끝")", "kitchen"), R"("調理" "終")");
    EXPECT_EQ(catalogue.inJson(R"("요리")", "hall"), R"("料理")");
}

}  // namespace
