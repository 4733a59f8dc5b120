// Many click everything twice. The second half finds what the first has opened, or been given.
#include "Editions.h"
#include "Played.h"
#include "app/DataCenter/DyPersent.h"
#include "app/texts/ProfileTexts.h"
#include "app/texts/ShopTexts.h"
#include "friend.pb.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/rewards.h"
#include "server/world.h"

using namespace testing;

namespace {

struct DoubleClicks : Played, WithParamInterface<Country> {
    DoubleClicks() : Played({.edition = GetParam()}) {}
    void doubleClick(const Target& target, bool isAnswered = false) {
        const engine::Vec2 place = middleOf(target);
        tapAt(place);
        isAnswered ? settle() : pass(0.1);
        tapAt(place);
        pass(1);
    }
    void leaveAll() {
        while (!canTap("Button_set")) pressBack(), pass(1);
    }
};
INSTANTIATE_TEST_SUITE_P(Edition, DoubleClicks, ValuesIn(eachEdition()));

TEST_P(DoubleClicks, LeaveOpenWhatTheyOpen) {
    for (const char* button : {"Image_headkuang", "Button_friend", "Button_mail", "Button_chat", "Button_set",
                               "Button_rank", "Button_mission", "Button_call", "Button_pay", "Button_activity",
                               "Button_present", "Button_market", "Button_populartip"}) {
        doubleClick(button);
        EXPECT_FALSE(canTap("Button_set")) << button;
        leaveAll();
    }
    tap("Button_set");
    doubleClick("Button_help");
    EXPECT_TRUE(shows("Image_zhezhao")) << "the help";
    leaveAll();

    tap("Button_friend");
    tap("Image_add2");
    doubleClick("ScrollView_5/Image_head");
    EXPECT_TRUE(shows("Button_friendadd")) << "a player's card";
    tapAt({5, 5});
    EXPECT_FALSE(shows("Button_friendadd"));
}

TEST_P(DoubleClicks, AreGivenOnceAndReadNoRefusal) {
    server.happen(playerId(),
                  [](Visit& visit) { sendMail(visit, {"선물", "", {reward(RW_PROP, PROP_PINK_DIAMOND_ID, 120)}}); });
    settle();
    tap("Button_mail");
    doubleClick("Button_sure", true);
    EXPECT_THAT(toasts, Not(Contains(Language->not_reward_get)));
    tap("Button_sure");
    EXPECT_THAT(toasts, Contains(Language->not_reward_get)) << "who asks later is answered";
    leaveAll();

    const bool inHub = edition().signsInAmongEvents;
    tap(inHub ? "Button_activity" : "Button_present");
    if (!inHub) tap("CheckBox_qd");
    waitFor("Button_sign");
    settle();
    doubleClick("Button_sign", true);
    EXPECT_THAT(toasts, Not(Contains(Language->persentui.already_sign)));
    tap("Button_sign");
    EXPECT_THAT(toasts, Contains(Language->persentui.already_sign));
}

}  // namespace
