#include "engine/text/TextLayout.h"

#include <ctime>
#include <filesystem>
#include <numeric>
#include <utility>

#include "engine/DrawTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"
#include "engine/text/Fonts.h"
#include "engine/text/LineBreaks.h"
#include "engine/ui/RichText.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> linesOf(const TextLayout& layout) {
    std::vector<std::string> lines;
    for (std::size_t i = 0; i < layout.lines(); ++i) lines.emplace_back(layout.line(i));
    return lines;
}

double widthOf(const std::string& text, TextStyle style = {}) { return TextLayout(text, style).size().width; }

TEST(TextLayout, APointOfAListHangsBehindItsBullet) {
    const std::string text = "· one two three\nfour five six seven";
    const TextLayout layout(text, {.area = {widthOf("· one two") + 4, 0}});
    ASSERT_EQ(layout.line(1), "three");
    EXPECT_NEAR(layout.caret(text.find("three")).x, layout.caret(text.find("one")).x, 0.01);
    for (const char* word : {"four", "six"}) EXPECT_EQ(layout.caret(text.find(word)).x, 0) << word;
}

TEST(TextLayout, BreaksLinesWhereReadersOfEachScriptExpectIt) {
    struct Case {
        const char* text;
        const char* longestLine;  // the lines get the width of this text
        bool anywhere;
        std::vector<std::string> lines;
    };
    const Case cases[] = {
        {"새 요리를 완성할까요?", "새 요리를 완성", false, {"새 요리를 ", "완성할까요?"}},
        {"새 요리를 완성할까요?", "새 요리를 완성", true, {"새 요리를 완성", "할까요?"}},
        {"新しい料理。完成", "新しい料理", false, {"新しい", "料理。完成"}},  // a word stays whole
        {"食べ物を運ぶ店の客", "食べ物を運ぶ店", false, {"食べ物を運ぶ", "店の客"}},
        {"お店がレベル15になりました", "お店がレベル", false, {"お店が", "レベル15に", "なりました"}},
        {"1時間後にお客さまが来ます", "1時間後にお客", false, {"1時間後に", "お客さまが", "来ます"}},
        {"来月の収入1234567890", "来月の収入123", false, {"来月の", "収入", "1234567890"}},  // a number stays whole
        {"新菜上市了。完成", "新菜上市了", false, {"新菜上市", "了。完成"}},  // no full stop at the start of a line
        {"客が3人来た", "客が3", false, {"客が", "3人", "来た"}},
        {"新玉葱・特", "新玉葱", false, {"新玉", "葱・特"}},
        {"樱花开了！来野餐吧。", "樱花开了！来野", false, {"樱花开了！", "来野餐吧。"}},  // a sentence on a line
        {"樱花开了！来野餐，再买一份", "樱花开了！来野", false, {"樱花开了！来野", "餐，再买一份"}},
        {"줄을 섰어요. 요리를 팔아요.", "줄을 섰어요. 요리를", false, {"줄을 섰어요. ", "요리를 팔아요."}},
        {"1,000 2,000 3,000", "1,000 2,000", false, {"1,000 2,000 ", "3,000"}},
        {"오늘은 쉬는 날!", "오늘은 쉬는", false, {"오늘은 ", "쉬는 날!"}},  // no lone last syllable
        {"a extraordinary", "extraor", false, {"a ", "extraor", "dinary"}},
        {"one\n\ntwo\n", "one two", false, {"one", "", "two", ""}},
        {"  lead", "  lead", false, {"  lead"}},
        {"", "x", false, {""}},
        {"W", "i", false, {"W"}},  // narrower than any letter
    };
    for (const Case& c : cases) {
        TextStyle style;
        style.area.width = widthOf(c.longestLine);
        style.breakAnywhere = c.anywhere;
        EXPECT_EQ(linesOf(TextLayout(c.text, style)), c.lines) << c.text;
    }
}

TEST(TextLayout, KnownWordsStayWholeWhereALineHasRoom) {
    lineBreaks::keepWhole("机器人\nいつでも もらえるのは");
    const auto linesWith = [](const char* text, const char* longestLine) {
        return linesOf(TextLayout(text, {.area = {widthOf(longestLine), 0}}));
    };
    EXPECT_THAT(linesWith("那里有机器人", "那里有机器"), ElementsAre("那里有", "机器人"));
    EXPECT_THAT(linesWith("机器人", "机器"), ElementsAre("机", "器人"));
    EXPECT_THAT(linesWith("いつでももらえるのはここ", "いつでももらえ"),
                ElementsAre("いつでも", "もらえるのは", "ここ"));
    lineBreaks::keepWhole("");
}

TEST(TextLayout, SpeechLeavesNoWordAloneInItsLastLine) {
    struct Case {
        const char* text;
        const char* longestLine;  // the lines get the width of this text
        std::vector<std::string> lines;
    };
    const Case cases[] = {
        {"메뉴판에 올려야 팔 수 있어요.", "메뉴판에 올려야 팔 수", {"메뉴판에 올려야 ", "팔 수 있어요."}},
        {"하나 둘 셋 넷 다섯 여섯 일곱", "하나 둘 셋 넷", {"하나 둘 셋 ", "넷 다섯 ", "여섯 일곱"}},
        {"帰ったらママに全部言う。", "帰ったらママに全部", {"帰ったらママに", "全部言う。"}},
        {"문틀을 잘 짰어. 내가 알아.", "문틀을 잘 짰어. 내가", {"문틀을 잘 짰어. ", "내가 알아."}},
        {"extraordinary it", "extraordinary", {"extraordinary ", "it"}},  // keeps the word whole
        {"甘い。ファンレターより甘い。", "甘い。ファンレターより", {"甘い。ファンレターより", "甘い。"}},
        {"取っておいた「可能性」という語をここで。",
         "取っておいた「可能性」という",
         {"取っておいた「可能性」という", "語をここで。"}},
        {"我剩菜了。对，我。能上新闻。", "我剩菜了。对，我。", {"我剩菜了。对，我。", "能上新闻。"}},  // whole sentence
        {"one two   ", "one two", {"one two   "}},
        {"W i", "i", {"W ", "i"}},
    };
    lineBreaks::keepWhole("ファン レターより 甘い");
    for (const Case& c : cases) {
        const TextLayout speech(c.text, {.area = {widthOf(c.longestLine), 0}, .even = true});
        EXPECT_EQ(linesOf(speech), c.lines) << c.text;
        const TextLayout typed(speech.broken(), {.area = speech.size()});
        EXPECT_EQ(typed.lines(), speech.lines()) << "what is typed has room in its bubble: " << c.text;
    }
    lineBreaks::keepWhole("");
}

TEST(TextLayout, ALongTextOfSignsTakesNoLongerThanAnother) {
    std::string text;
    while (text.size() < 100'000) text += " 。";
    TextStyle style;
    style.area.width = 300;
    const auto time = [&](const std::string& text) {
        const std::clock_t start = std::clock();
        EXPECT_GT(TextLayout(text, style).lines(), 100u);
        return double(std::clock() - start);
    };
    time(text);  // the glyphs are known from here on
    std::string words = text;
    for (std::size_t at = 0; (at = words.find("。", at)) != words.npos;) words.replace(at, 3, "가");
    EXPECT_LT(time(text), 20 * time(words));
}

TEST(RichText, BreaksAsALabelDoesAcrossItsPieces) {
    struct Case {
        std::vector<std::string> pieces;
        const char* longestLine;
        std::vector<std::string> lines;
    };
    const Case cases[] = {
        {{"새 ", "레시피", "를 배워요"}, "새 레시피", {"새", "레시피를", "배워요"}},
        {{"새 요리 ", "완성"}, "새 요리", {"새 요리", "완성"}},
        {{"新しい", "料理", "。完成です"}, "新しい料理", {"新しい", "料理。", "完成です"}},
        {{"하나\n", "둘"}, "하나 둘 셋", {"하나", "둘"}},
        {{"WW"}, "i", {"W", "W"}},
    };
    for (const Case& c : cases) {
        RichText text;
        text.setArea({widthOf(c.longestLine) + 1, 0});
        for (const std::string& piece : c.pieces) text.add(0, {piece});
        text.lay();
        std::vector<std::string> lines;
        for (const auto& label : text.children()) {
            if (label->position().x == 0) lines.emplace_back();
            lines.back() += static_cast<Label&>(*label).text();
        }
        EXPECT_EQ(lines, c.lines);
    }
}

TEST(TextLayout, SizeIsKnownAtOnce) {
    EXPECT_NEAR(widthOf("가나다", {.spacing = 13}), widthOf("가나다") + 4, 0.01);
    EXPECT_EQ(widthOf("가나다", {.spacing = -10}), widthOf("가나다")) << "letters never touch";
    EXPECT_NEAR(widthOf("8", {.outline = 2}), widthOf("8") + 4, 0.01);
    EXPECT_GT(widthOf("  가"), widthOf("가") + 5) << "leading blanks count";
    EXPECT_GT(widthOf("가  "), widthOf("가") + 5);
    EXPECT_NEAR(widthOf("한글 ABC", {.size = 28}), 2 * widthOf("한글 ABC", {.size = 14}), 0.01);
    const double line = TextLayout("가", {}).size().height;
    EXPECT_NEAR(TextLayout("가\n나\n다", {}).size().height, 3 * line, 0.01);
    EXPECT_EQ(TextLayout("가 나 다 라", {.area = {30, 50}}).size(), (Size{30, 50}));
    EXPECT_EQ(TextLayout("가\n나\n다\n라", {.area = {100, 2 * line}}).lines(), 2) << "no more than the area holds";

    const TextStyle style;
    const std::string text = "아이디 abc";
    EXPECT_EQ(TextLayout::fitting(text, style, widthOf("아이")), std::string("아이").size());
    EXPECT_EQ(TextLayout::fitting(text, style, 1), 0);
    EXPECT_EQ(TextLayout::fitting("a\nb", style, 1000), 1);
    const TextLayout layout(text, style);
    EXPECT_NEAR(layout.caret(0).x, 0, 0.01);
    EXPECT_NEAR(layout.caret(std::string("아이").size()).x, widthOf("아이"), 1);
    EXPECT_NEAR(layout.caret(text.size()).x, layout.size().width, 0.01);
    EXPECT_LT(TextLayout("가\n", style).caret(4).y, TextLayout("가\n", style).caret(0).y) << "on the new line";
}

TEST(TextLayout, WhatOnlyChangesAPictureTakesNoRoom) {
    for (const auto& [text, seen] : {std::pair("❤️", "❤"),
                                     {"👍🏽", "👍"},
                                     {"1️⃣", "1"},
                                     {"葛\U000E0100", "葛"},
                                     {"🏴󠁧󠁢󠁥󠁮󠁧󠁿", "🏴"},
                                     {"🇰🇷", "KR"}}) {
        const double width = widthOf(seen);
        EXPECT_NEAR(widthOf(text), width, 0.01) << text;
        EXPECT_EQ(TextLayout(text, {.area = {width, 0}}).lines(), 1) << text;
        EXPECT_EQ(TextLayout::fitting(text, {}, width), std::string(text).size()) << text;
    }
}

TEST(TextLayout, PaleKoreanLettersAreDarkerWhereTheyAreThin) {
    const Color pale{138, 101, 72}, ink{90, 55, 34};
    const auto inkOf = [](const char* text, Color color, double size) {
        return TextLayout(text, {.size = size, .color = color}).ink();
    };
    EXPECT_LT(inkOf("2024.05.14", pale, 20).r, pale.r - 10);
    EXPECT_EQ(inkOf("2024.05.14", pale, 36), pale);
    for (const Color color : {ink, Color{}}) EXPECT_EQ(inkOf("손님", color, 20), color);
    fonts.setLanguage("zh_CN");
    EXPECT_EQ(inkOf("2024.05.14", pale, 20), pale);
    fonts.setLanguage("");
}

TEST(Fonts, EveryScriptShowsInEveryFont) {
    for (const char* name : {"", "SIMHEI.TTF", "youyuan.ttf", "NotoSansCJK-Regular.ttc"}) {
        const Fonts::Family family = fonts.family(name);
        const Fonts::Glyph unknown = fonts.find(family, 0xE123).glyph;
        for (const char32_t character : U"가뷁Ag9漢中あカ₩！，：😀👍🙏🎉🔥🐶🤔") {
            if (character == 0) continue;
            const auto [glyph, advance] = fonts.find(family, character);
            EXPECT_NE(glyph, unknown) << name << " lacks " << std::uint32_t(character);
            EXPECT_GT(advance, 0.1);
            EXPECT_FALSE(fonts.draw(glyph, 20, 0).coverage.empty())
                << name << " draws nothing for " << std::uint32_t(character);
        }
    }
}

TEST(Fonts, CharactersOfManyStrokesStayReadableWhenSmall) {
    for (const char* language : {"ja", "zh_CN"}) {
        Fonts set;
        set.setLanguage(language);
        const Fonts::Image small = set.draw(set.find(set.family("SIMHEI.TTF"), U'量').glyph, 20, 0);
        const double ink = std::accumulate(small.coverage.begin(), small.coverage.end(), 0.0);
        EXPECT_LT(ink / (255.0 * small.width * small.height), 0.6) << language << ": a blot";
    }
}

TEST(Fonts, ShippedFilesWinOverThoseOfTheSystem) {
    const TemporaryFolder folder;
    std::filesystem::create_directory(folder.path + "fonts");
    std::filesystem::create_symlink("/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
                                    folder.path + "fonts/BMJUA_ttf.ttf");
    Fonts system, shipped;
    const float usual = system.find(system.family("SIMHEI.TTF"), U'한').advance;
    const Files before = std::exchange(files, Files());
    files.addSearchPathInFront(folder.path);
    EXPECT_GT(shipped.find(shipped.family("SIMHEI.TTF"), U'한').advance, usual + 0.03);
    files = before;
}

using TextDrawTest = DrawTest;

// The smallest rectangle around all pixels of this colour.
Rect inked(const Picture& picture, Color color) {
    int x0 = picture.width, x1 = 0, y0 = picture.height, y1 = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.at(x, y) == color) {
                x0 = std::min(x0, x);
                x1 = std::max(x1, x + 1);
                y0 = std::min(y0, y);
                y1 = std::max(y1, y + 1);
            }
    return {double(x0), double(picture.height - y1), double(x1 - x0), double(y1 - y0)};
}

TEST_F(TextDrawTest, StandsAlignedInItsAreaWithAnOutlineAround) {
    using enum TextStyle::Horizontal;
    const auto ink = [&](const TextStyle& style, Color color) {
        const TextLayout layout("한글", style);
        return inked(drawn([&] { renderer.text(layout, Affine::translation({10, 10})); }), color);
    };
    TextStyle style{.size = 40, .color = green, .outlineColor = blue, .outline = 4, .area = {180, 80}};
    style.horizontal = Center;
    style.vertical = TextStyle::Vertical::Center;
    const Rect fill = ink(style, green), outline = ink(style, blue);
    EXPECT_NEAR(fill.x + fill.width / 2, 100, 2);
    EXPECT_NEAR(fill.y + fill.height / 2, 50, 2);
    EXPECT_NEAR(outline.width - fill.width, 8, 2.5);
    EXPECT_NEAR(outline.height - fill.height, 8, 2.5);
    TextStyle dark = style;
    dark.color = Color{90, 55, 34};
    EXPECT_LT(ink(dark, blue).width, 0) << "dark letters get no dark outline";

    style.outline = 0;
    style.vertical = TextStyle::Vertical::Top;
    EXPECT_GT(ink(style, green).y, fill.y + 10);
    style.horizontal = Right;
    EXPECT_NEAR(ink(style, green).right(), 190, 4);
    style.horizontal = Left;
    EXPECT_NEAR(ink(style, green).x, 10, 4);

    const TextLayout plain("한글", {.size = 40});
    const Picture tinted = drawn([&] { renderer.text(plain, {}, green, 0.5); });
    EXPECT_GT(inked(tinted, Color{0, 128, 0}).width, 60);
}

TEST_F(TextDrawTest, SmallWordsAreSetToBeReadAndAllElseAsSigns) {
    using enum TextStyle::Face;
    TextStyle shrunk{.size = 36};
    shrunk.shrinkTo(24);
    const struct {
        const char* language;
        const char* text;
        TextStyle style;
        TextStyle::Face face;
    } cases[] = {
        {"", "빵집이 제일", {.size = 24}, Reading},
        {"", "빵집이 제일", {.size = 36}, Sign},
        {"", "빵집이 제일", shrunk, Sign},
        {"", "빵집이 제일", {.size = 24, .outline = 2}, Sign},
        {"", "접시 20개", {.size = 24}, Reading},
        {"", "1시간 20분", {.size = 24}, Sign},
        {"", "지도력 +5%", {.size = 24}, Reading},
        {"ja", "Aランク以上", {.size = 24}, Reading},
        {"ja", "Aランク以上", {.size = 36}, Sign},
        {"ja", "2で解放", {.size = 24}, Reading},
        {"ja", "指導力 +60", {.size = 24}, Sign},
        {"zh_CN", "虾·B级", {.size = 24}, Reading},
        {"zh_CN", "1小时20分钟", {.size = 24}, Sign},
        {"zh_CN", "排名 40%-90%", {.size = 24}, Sign},
    };
    for (const auto& [language, text, style, face] : cases) {
        fonts.setLanguage(language);
        const auto layoutIn = [&](TextStyle::Face face) {
            TextStyle told = style;
            told.face = face;
            return TextLayout(text, told);
        };
        const auto pixels = [&](const TextLayout& layout) {
            return drawn([&] { renderer.text(layout, Affine::translation({10, 10})); }).pixels;
        };
        EXPECT_EQ(pixels(TextLayout(text, style)), pixels(layoutIn(face))) << text << " of " << style.size;
        EXPECT_NE(pixels(layoutIn(Reading)), pixels(layoutIn(Sign))) << text;
        EXPECT_EQ(layoutIn(Reading).size(), layoutIn(Sign).size()) << "both take the same lines";
    }
    fonts.setLanguage("");
}

TEST_F(TextDrawTest, LabelsTallerThanATextureAreDrawnWhereTheyShow) {
    std::string text;
    for (int i = 0; i < 1000; ++i) text += "line\n";
    const TextLayout layout(text + "END", {.size = 30});
    ASSERT_GT(layout.size().height, 30000);
    const Rect end = inked(drawn([&] { renderer.text(layout, {}); }), white);
    EXPECT_GT(end.width, 40) << "the last line stands at the foot";
    EXPECT_GT(end.height, 50) << "with others above";
}

}  // namespace
