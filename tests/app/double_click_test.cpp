// Many players double-click everything. A double click must lead where a single click does.
#include "Editions.h"
#include "Played.h"
#include "app/CTGuide/CTGuideLayer.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/net/NetEngine.h"
#include "app/public/WayOut.h"
#include "app/public/story/StoryNode.h"
#include "app/texts/ProfileTexts.h"
#include "app/texts/ShopTexts.h"
#include "engine/scene/Loop.h"
#include "mail.pb.h"
#include "server/mails.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace engine;
using namespace testing;

namespace {

struct DoubleClicks : Played, WithParamInterface<Country> {
    DoubleClicks() : Played({.edition = GetParam()}) {}

    void click(Vec2 place, int times = 1) {
        for (; times > 0; --times) holdAt(place, frame), pass(0.1);
        pass(1);
        settle();
        for (int looks = 0; looks < 8 && buttons().empty(); ++looks) pass(0.25);
    }
    // The buttons that a finger can reach, by name. They tell which screen is in front, and in which state.
    std::map<std::string, Vec2> buttons(bool (*isMeant)(const Node&) = [](const Node&) { return true; }) const {
        std::map<std::string, Vec2> found;
        const auto collect = [&](const auto& self, Node& node) -> void {
            if (!node.isVisible()) return;
            if (node.name().starts_with("Button_") && isMeant(node) && canTap(node))
                found.emplace(node.name(), middleOf(node));
            for (const auto& child : node.children()) self(self, *child);
        };
        collect(collect, *Loop::current()->scene());
        return found;
    }
    std::vector<std::string> view() const {
        std::vector<std::string> names;
        for (const auto& [name, place] : buttons()) names.push_back(name);
        return names;
    }
    // Goes to the main screen, and shows the row of features, with its back in front if `turned`.
    void goHome(bool turned) {
        for (int tries = 0; tries < 5 && !canTap("Button_set"); ++tries) {
            const auto ways = buttons(isWayOut);
            click(canTap("Button_YES") ? middleOf("Button_YES") : ways.empty() ? Vec2{1, 1} : ways.begin()->second);
        }
        if (!canTap("Button_more")) tap("Button_manadge"), pass(1);
        if (canTap("Button_guanggao") != turned) tap("Button_more"), pass(1);
    }
};
INSTANTIATE_TEST_SUITE_P(Edition, DoubleClicks, ValuesIn(eachEdition()));

TEST_P(DoubleClicks, EndWhereAClickDoes) {
    click(middleOf("Button_rank"));              // shows a greeting the first time, which is over after this
    std::set<std::string> known{"Button_down"};  // left out, as it hides all the others
    for (const bool turned : {false, true}) {
        goHome(turned);
        for (const auto& [name, button] : buttons()) {
            if (!known.insert(name).second) continue;
            std::vector<std::string> opened, left;
            Vec2 cross = button;
            for (const int times : {1, 2}) {
                click(button, times);
                if (times == 1) opened = view();
                EXPECT_EQ(view(), opened) << name;
                if (const auto ways = buttons(isWayOut); times == 1 && !ways.empty()) cross = ways.begin()->second;
                click(cross, times);
                if (times == 1) left = view();
                EXPECT_EQ(view(), left) << "the way out behind " << name;
                goHome(turned);
            }
        }
    }
    EXPECT_GT(known.size(), 20u);
}

TEST_P(DoubleClicks, LeaveOpenWhatTheyOpenFurtherIn) {
    tap("Button_set");
    click(middleOf("Button_help"), 2);
    EXPECT_TRUE(shows("Image_zhezhao")) << "the help";
    goHome(false);
    tap("Button_friend");
    tap("Image_add2");
    click(middleOf("ScrollView_5/Image_head"), 2);
    EXPECT_TRUE(shows("Button_friendadd")) << "a player's card";
    tapAt({5, 5});
    EXPECT_FALSE(shows("Button_friendadd"));
}

TEST_P(DoubleClicks, AreGivenOnceAndReadNoRefusal) {
    network.delay = {};
    server.happen(playerId(),
                  [](Visit& visit) { sendMail(visit, {"선물", "", {reward(RW_PROP, PROP_PINK_DIAMOND_ID, 120)}}); });
    settle();
    tap("Button_mail");
    pass(1);
    click(middleOf("Button_sure"), 2);
    EXPECT_THAT(toasts, Not(Contains(Language->not_reward_get)));
    tap("Button_sure");
    EXPECT_THAT(toasts, Contains(Language->not_reward_get)) << "who asks later is answered";
    goHome(false);

    const bool inHub = edition().signsInAmongEvents;
    tap(inHub ? "Button_activity" : "Button_present");
    if (!inHub) tap("CheckBox_qd");
    waitFor("Button_sign");
    settle();
    click(middleOf("Button_sign"), 2);
    EXPECT_THAT(toasts, Not(Contains(Language->persentui.already_sign)));
    tap("Button_sign");
    EXPECT_THAT(toasts, Contains(Language->persentui.already_sign));
}

TEST_P(DoubleClicks, KeepNobodyFromTryingAgain) {
    network.reachable = false;
    cutConnection();
    NetEngine->sendMessage(wire::CMailList());
    waitFor("Button_relogin", 60);
    for (int tries = 0; tries < 3; ++tries) {
        pass(0.5);
        tapAt(middleOf("Button_relogin"));
        ASSERT_FALSE(shows("Button_relogin")) << tries;
        waitFor("Button_relogin", 60);
    }
    ASSERT_TRUE(playUntil([this] { return shows("Button_relogin_01"); }, 900));
    network.reachable = true;
    network.delay = {};
    const Vec2 back = middleOf("Button_relogin_01");
    holdAt(back, frame);
    ASSERT_TRUE(playUntil([this] { return shows("Image_start"); }, 0.3));
    holdAt(back, frame);
    pass(2);
    EXPECT_TRUE(shows("Image_start")) << "both halves were for the way back";
}

TEST_P(DoubleClicks, SkipNoSpeech) {
    GuideLine line;
    line.type_id = 1, line.pet_id = 6001;
    std::vector<GuideLine> lines(3, line);
    for (std::size_t i = 0; i < lines.size(); ++i) lines[i].des = std::to_string(i + 1);
    Loop::current()->scene()->addChild(make<CTGuideLayer>(lines, [] {}, true), CTGuideLayer::z);
    tapQuickly("CTGuideLayer", 2);
    EXPECT_EQ(text("CTGuideLayer/Text_word"), "2");
    tapQuickly("CTGuideLayer", 4);  // a player in a hurry still gets on
    EXPECT_FALSE(shows("CTGuideLayer"));

    std::string second;
    for (const int times : {1, 2}) {
        ASSERT_TRUE(StoryNode->showStory(1001));
        const std::string first = text("StoryLayer");
        tapQuickly("StoryLayer", times);
        if (times == 1) second = text("StoryLayer");
        EXPECT_NE(second, first);
        EXPECT_EQ(text("StoryLayer"), second);
        StoryNode->clearStory();
    }
}

TEST_P(DoubleClicks, MeetNothingThatHasJustComeByItself) {
    const Vec2 behind = middleOf("Button_set");
    CTJianBaoData->Guke_Num = 5;
    CTJianBaoData->addJianBaoLayer();
    const Vec2 way = middleOf(waitFor("CTJianBaoLayer/Button_sure"));
    for (const Vec2 place : {way, behind}) tapAt(place);
    pass(0.1);
    holdAt(behind, frame);
    EXPECT_TRUE(shows("CTJianBaoLayer/Button_sure"));
    EXPECT_FALSE(shows("Button_help"));
    pass(1);
    tapAt(way);
    EXPECT_FALSE(shows("CTJianBaoLayer"));
    EXPECT_TRUE(canTap("Button_set"));
}

}  // namespace
