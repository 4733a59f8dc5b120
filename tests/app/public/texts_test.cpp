#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include <algorithm>
#include <cmath>
#include <thread>

#include "app/Chat/RichTextHelper.h"
#include "app/QVutil.h"
#include "app/public/text/EditionText.h"
#include "app/public/text/MsgParser.h"
#include "app/public/text/UTF8String.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/PetTexts.h"
#include "app/texts/RecipeTexts.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/TemporaryFolder.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The shipped files, overridden by those that a test writes.
struct TextsTest : testing::Test {
    TextsTest() {
        files = Files(PROJECT_ROOT, folder.path);
        Language.load();
        QVutil.load();
    }
    ~TextsTest() override {
        QVutil.unload();
        Language.unload();
        files = Files();
    }

    TemporaryFolder folder;
    LogCapture log;
    Loop loop;
};

TEST_F(TextsTest, TheTextsAreWhole) {
    EXPECT_THAT(log.lines, ElementsAre());
    EXPECT_EQ(Language->menuui.ct_level_open(8), "레스토랑 레벨 8부터 할 수 있어요.");
    EXPECT_EQ(Language->petui.career[2], "셰프");
    EXPECT_EQ(Language->tipui.tip_nums_type[99], "");
    EXPECT_EQ(Language->furnitureui.attribute_desc.describe(2, -3).substr(0, 12), "편안함 -3");
    EXPECT_EQ(Language->furnitureui.attribute_desc.describe(12, 4), "특별 효과 4");
}

TEST_F(TextsTest, ASlipInADownloadedTableCostsAWordAndNotTheGame) {
    Value table = *fromJson(files.read("res/data/language.json"));
    table["menuui"].map().erase("not_last");
    table["menuui"]["ct_level_open"] = "now";
    table["guideui"] = {};
    table["odd"] = 1;
    files.addSearchPathInFront(folder.path);
    files.write("res/data/language.json", toJson(table));
    files.forgetFoundPaths();
    Language.load();
    EXPECT_EQ(Language->menuui.not_last, "menuui.not_last");
    EXPECT_EQ(Language->menuui.ct_level_open(8), "now");
    EXPECT_EQ(Language->menuui.not_front, "첫 번째 레시피예요.");
    EXPECT_EQ(log.lines.size(), 4u) << testing::PrintToString(log.lines);
}

TEST_F(TextsTest, NumbersAreGroupedFromTheRight) {
    EXPECT_EQ(QVutil->getNumString(1234567), "1,234,567");
    EXPECT_EQ(QVutil->getNumString(999), "999");
    EXPECT_EQ(QVutil->getNumString(1000, "/"), "1/000");
    EXPECT_EQ(QVutil->getNumString(0), "0");
    EXPECT_EQ(QVutil->getNumString(-100200), "-100,200");
    EXPECT_EQ(QVutil->printHex("\x0A\xFF"), "0AFF");
    EXPECT_EQ(QVutil->HexToString("0AFF"), "\x0A\xFF");
}

TEST_F(TextsTest, RecordsAreSortedByTheFirstKeyThatDiffers) {
    struct Mission {
        int id;
        bool taken, done;
    };
    std::vector<Mission> missions{{1, true, false}, {4, false, false}, {3, false, true}, {2, false, true}};
    std::sort(missions.begin(), missions.end(),
              QVutil->getComp<Mission>({{&Mission::taken}, {&Mission::done, true}, {&Mission::id}}));
    std::vector<int> order;
    for (const auto& mission : missions) order.push_back(mission.id);
    EXPECT_THAT(order, ElementsAre(2, 3, 4, 1));
}

TEST_F(TextsTest, DelimitersColourWhatFollowsThem) {
    const auto runs = [](std::string_view text) {
        const auto made = QVutil->getColorTxt(text);
        std::string seen;
        for (std::size_t i = 0; made && i < made->children().size(); ++i) {
            const auto& label = static_cast<const Label&>(*made->children()[i]);
            seen += (label.style().color == Color{255, 0, 0} ? "*" : "#") + label.text();
        }
        return made ? std::to_string(made->count()) + seen : "nothing";
    };
    EXPECT_EQ(runs("abc*def#ghi"), "3#abc*def#ghi");
    EXPECT_EQ(runs("#abc"), "1#abc");
    EXPECT_EQ(runs("abc#"), "1#abc");
    EXPECT_EQ(runs("a##b"), "3#a#b");
    EXPECT_EQ(runs("*"), "nothing");
    EXPECT_EQ(runs(""), "nothing");
}

TEST_F(TextsTest, MarkupColoursItsPart) {
    using RichTextHelper::getFormatTexts, RichTextHelper::Piece;
    const Piece newLine{"\n"};
    const Color green{0, 255, 0}, red{255, 0, 7};
    EXPECT_THAT(getFormatTexts("plain"), ElementsAre(newLine, Piece{"plain"}));
    EXPECT_THAT(getFormatTexts("<c=0，255，0>OK</c>"), ElementsAre(Piece{"OK", green}, newLine));
    EXPECT_THAT(getFormatTexts("a<c=999，0，7>b<c=</c>c"),
                ElementsAre(Piece{"a"}, Piece{"b<c=", red}, newLine, Piece{"c"}));
    for (const char* broken : {"<c=0,255,0>OK</c>", "<c=0，255，0>OK", "<c=0，255", "<c=", "a > b </c>"})
        EXPECT_THAT(getFormatTexts(broken), ElementsAre(newLine, Piece{broken}));
}

TEST_F(TextsTest, LongTalkWrapsInsideItsBubble) {
    const auto line = RichTextHelper::createRichTextElementCustomTalk("멍", 20, 300).size.height;
    const auto talk =
        RichTextHelper::createRichTextElementCustomTalk("<c=255，0，0>멍멍</c>" + std::string(90, 'w'), 20, 300);
    std::string all;
    RichText bubble;
    bubble.setArea({300, 0});
    for (const auto& element : talk.elements) {
        element.addTo(bubble);
        all += static_cast<const Label&>(*element.node).text();
    }
    bubble.lay();
    EXPECT_EQ(all, "멍멍" + std::string(90, 'w'));
    EXPECT_GT(talk.size.height, 3 * line);
    EXPECT_EQ(bubble.size(), talk.size);
    EXPECT_EQ(RichTextHelper::createRichTextElementCustomTalk("멍멍멍", 20, 5).elements.size(), 3u);

    EXPECT_EQ(RichTextHelper::createRichTextEnums("", 20).height, 100);
    EXPECT_EQ(RichTextHelper::createRichTextEnums("a\n\nb\nc\n", 20).elements.size(), 9u);
    EXPECT_GT(RichTextHelper::createRichTextEnums(std::string(200, 'w'), 20, 200).height, 100 + 5 * line);
}

// The amount of ink in each letter between these two rows of pixels, from left to right.
std::vector<double> inkOfLetters(const Picture& picture, int top, int bottom) {
    std::vector<double> letters(1);
    for (int x = 0; x < picture.width; ++x) {
        double column = 0;
        for (int y = top; y < bottom; ++y) column += picture.at(x, y).r;
        letters.back() += column;
        if (column == 0 && letters.back() > 0) letters.push_back(0);
    }
    letters.pop_back();
    return letters;
}

TEST_F(TextsTest, AllLettersOfAHeadingAreEquallyBoldInAnyWindow) {
    const std::pair<int, int> windows[] = {{1280, 800}, {1200, 800}, {1560, 720},  {1200, 900},
                                           {812, 375},  {1366, 768}, {1920, 1200}, {2400, 1600}};
    for (const auto& [width, height] : windows) {
        SCOPED_TRACE(width);
        Graphics graphics({.kind = Window::Kind::OffScreen, .width = width, .height = height});
        const auto view = make<ScrollView>();
        const auto label = make<Label>("", TextStyle{.size = 25, .area = {600, 0}});
        showDocument(*view, *label, "글 글 글 글 글 글 글 글\n글 글 글");
        label->setAnchor({0, 0});
        label->setPosition(0, 0);
        graphics.renderer.begin(graphics.window.screen(), Color{0, 0, 0});
        label->visit(graphics.renderer, {}, 1);
        graphics.renderer.end();

        const Picture picture = graphics.window.read();
        const double foot = label->layout().caret(0).y * graphics.window.screen().pixelsPerUnit();
        const int below = picture.height - int(std::lround(foot));
        const auto heading = inkOfLetters(picture, 0, below), text = inkOfLetters(picture, below, picture.height);
        ASSERT_EQ(heading.size(), 8U);
        ASSERT_EQ(text.size(), 3U);
        EXPECT_THAT(heading, testing::Each(testing::DoubleNear(heading[0], heading[0] / 50)));
        EXPECT_GT(heading[0], 1.1 * text[0]);
    }
}

TEST_F(TextsTest, CharactersAreCountedWhole) {
    EXPECT_EQ(UTF8String::len("1你好"), 3);
    EXPECT_EQ(UTF8String::sub("1你好", 2, 1), "你");
    EXPECT_EQ(UTF8String::sub("1你好", 9, 1), "");
    EXPECT_EQ(UTF8String::sub("1你好", 1, 0), "");
}

TEST_F(TextsTest, NamesAreMadeOfHangulLatinLettersAndDigits) {
    const MsgParserModule names;
    for (const char* good : {"", "보리네", "힣가ㅋ", "Bori", "보리Zz09"}) EXPECT_TRUE(names.checkFoutlib(good)) << good;
    for (const char* bad : {"보리é", "보 리", "_보리", "***", "보*리", "犬", "보\xEB\xB3"})
        EXPECT_FALSE(names.checkFoutlib(bad)) << bad;
    EXPECT_EQ(names.getString("보리!"), "******!");
}

TEST_F(TextsTest, DevelopmentBuildsStopAtAMissingResource) {
    platform.globals["DEBUG"] = 2;
    EXPECT_DEATH(QVutil->send_log("no hat", LogType::MissingResource), "");
    QVutil->send_log("no luck");
    platform.globals["DEBUG"] = {};
    QVutil->send_log("no hat", LogType::MissingResource);
    EXPECT_THAT(log.lines, ElementsAre("no luck", "no hat"));
}

TEST_F(TextsTest, FaultsReachTheLogServerWhole) {
    httplib::Server server;
    server.set_keep_alive_max_count(1);
    httplib::Params form;
    server.Post("/log", [&](const httplib::Request& request, httplib::Response& reply) {
        form = request.params;
        reply.set_content("thanks", "text/plain");
    });
    const int port = server.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { server.listen_after_bind(); });
    platform.globals["origin_info"]["log_server"] = "http://127.0.0.1:" + std::to_string(port) + "/log";

    platform.globals["REMOTE_LOG"] = 0;
    QVutil->send_log("kept");
    EXPECT_THAT(QVutil->printCallStack(2, 2),
                testing::MatchesRegex("\n\\[string \"client_tests\"\\]:[0-9]+: function: .*\n"));
    platform.globals["REMOTE_LOG"] = {};
    QVutil->send_log("a=1&b=100%+\n한", LogType::Battle);
    while (std::find(log.lines.begin(), log.lines.end(), "thanks") == log.lines.end())
        http.poll(std::chrono::seconds(1));
    server.stop();
    thread.join();
    platform.globals["origin_info"] = {};

    const auto value = [&](const char* name) { return form.find(name)->second; };
    EXPECT_EQ(form.size(), 7u);
    EXPECT_EQ(value("log"), "a=1&b=100%+\n한");
    EXPECT_EQ(value("code_file"), "a.txt");
    EXPECT_EQ(value("type"), "2");
}

}  // namespace
