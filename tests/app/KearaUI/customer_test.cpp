#include "Shopping.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/DyPersent.h"
#include "app/KearaUI/PosterKoreaLayer.h"
#include "app/Ways.h"
#include "app/texts/KoreaTexts.h"
#include "app/texts/ShopTexts.h"
#include "engine/files/Settings.h"
#include "login.pb.h"
#include "rules/Ids.h"
#include "server/world.h"

using namespace engine;
using namespace testing;

namespace {

// It is February of a leap year.
struct KoreanCustomer : Shopping {
    KoreanCustomer() : Shopping({.time = at({2024, 2, 3, 12})}) {}

    // Opens the sign-in calendar, with which the activity hub begins as long as today's sign-in is missing.
    void openCalendar() {
        tap("Button_activity");
        waitFor("Image_fullreward");
        settle();
    }
    void signOn(int month, int date) {
        jumpTo({2024, month, date, 13});
        settle();
        tap("Button_sign");
        settle();
    }
    bool isStamped(int date) const { return shows("Node_day" + std::to_string(date) + "/Image_yiqiandao"); }
    Vec2 placeOf(int date) const { return find("Node_day" + std::to_string(date)).position(); }

    void openBinding() {
        usePhone();
        tap("Button_set");
        tap("Button_setaccount");
    }
};

TEST_F(KoreanCustomer, BuysSignsInBindsAndFindsItAllOnANewDevice) {
    tap("Button_present");
    tap("CheckBox_sc");
    tap("Button_goto");
    tapProduct(2);
    agree();
    tap("Button_guanbi");
    waitUntilGone("PayScreen");
    EXPECT_TRUE(shows("Image_sc_tip"));
    tap("Node_bottom/Button_pay");
    settle();
    EXPECT_FALSE(shows("Image_sc_tip"));
    EXPECT_EQ(owned(PROP_ADORN_COIN_ID), 500);

    restartClient();
    tap("Button_present");
    for (const char* pack : {"첫 손님맞이 꾸러미", "코르크 월간 카드"}) {
        buyPack(pack);
        tapBeside();
    }
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 1020 - 30 - 300);
    tap("CheckBox_ck");
    tap("Image_quality");
    tap("Button_use1");
    waitFor("FileNode_item1");
    EXPECT_EQ(owned(50002), 1);

    restartClient();
    openCalendar();
    signOn(2, 28);
    signOn(2, 29);
    EXPECT_EQ(text("Text_days_M"), "2/29");
    EXPECT_TRUE(isStamped(29));
    signOn(3, 1);
    EXPECT_EQ(text("Text_days_M"), "1/31");
    EXPECT_TRUE(isStamped(1) && !isStamped(29));
    tap("ActivityLayer/Button_guanbi");
    waitFor("Button_YES");  // shows what the restaurant has earned meanwhile
    tap("Button_YES");
    waitUntilGone("Button_YES");

    openBinding();
    tap("Button_google");
    storeLogsIn(PlatformLogin::korea_google, "mong");
    waitUntilGone("Button_google");
    EXPECT_EQ(settings.getText("user_id"), "");

    const int player = playerId();
    startClient(Device::empty);
    usePhone();
    enter("다른가게");
    EXPECT_EQ(playerId(), player);
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 690);
    EXPECT_TRUE(DyPay->is_first_pay_reward);
    EXPECT_EQ(DyPersent->month_card, 2);
    EXPECT_THAT(DyPersent->signKoreaData.sign_days, ElementsAre(61));
}

TEST_F(KoreanCustomer, EveryDayStandsUnderItsWeekday) {
    openCalendar();
    const struct {
        int month, date, column, row, rows;
    } cases[] = {{2, 29, 4, 4, 5}, {3, 2, 6, 0, 6}, {3, 31, 0, 5, 6}, {9, 1, 0, 1, 6}};
    for (const auto& [month, date, column, row, rows] : cases) {
        jumpTo({2024, month, date, 12});
        settle();
        EXPECT_EQ(placeOf(date), (Vec2{81.0 + 123 * column, 462 - 442.0 / rows * (row + 0.5)})) << month << "/" << date;
    }
    EXPECT_FALSE(shows("Node_day31"));
}

TEST_F(KoreanCustomer, ASignInAnsweredAfterMidnightMarksItsOwnDay) {
    openCalendar();
    jumpTo({2024, 2, 3, 23, 59, 55});
    settle();
    network.holdsReplies = true;
    tap("Button_sign");
    pass(6);
    network.holdsReplies = false;
    settle();
    EXPECT_TRUE(isStamped(3) && !isStamped(4));
    pass(1);
    signOn(2, 4);
    EXPECT_EQ(text("Text_days_M"), "2/29");
}

TEST_F(KoreanCustomer, FullAttendanceIsPaidOnceFromTwentyFiveDays) {
    openCalendar();
    for (int date = 3; date < 27; ++date) signOn(2, date);
    tap("Image_fullreward");
    EXPECT_EQ(toasts.back(), Language->persentui.sign_not_full_days(25));
    signOn(2, 27);
    const auto tickets = owned(50001);
    tap("Image_fullreward");
    settle();
    EXPECT_EQ(owned(50001), tickets + 3);
    signOn(2, 28);
    EXPECT_TRUE(shows("Image_fullreward1") && !shows("Image_fullreward"));
}

TEST_F(KoreanCustomer, ARefusedBindingLeavesTheGuestAndTheBadgeShowsTheStoreThatAnswered) {
    server.happen(join("나비네").id, [](Visit& visit) {
        visit.game.players.open({1, PlatformLogin::korea_google, "nabi", ""}, visit.player_id);
    });
    const std::string guest = settings.getText("user_id"), guestLogin = SDKCenter->login.platform;

    openBinding();
    storeLogsIn(PlatformLogin::korea_facebook, "first");
    storeLogsIn(PlatformLogin::korea_google, "nabi");
    ASSERT_TRUE(playUntil([&] { return !sent<wire::CGuestBind>().empty(); }));
    settle();
    EXPECT_EQ(sent<wire::CGuestBind>().size(), 1u);
    EXPECT_EQ(SDKCenter->login.platform, guestLogin);
    EXPECT_EQ(settings.getText("user_id"), guest);
    EXPECT_THAT(dialogs, ElementsAre(Language->KOREAUI.bound_elsewhere));
    tap("Button_NO");
    waitUntilGone("Button_NO");

    tap("Button_google");
    storeLogsIn(PlatformLogin::korea_facebook, "mong");
    waitUntilGone("Button_google");
    EXPECT_TRUE(shows("Image_facebookac/Image_word1") && !shows("Image_googleac/Image_word1"));
}

TEST_F(KoreanCustomer, ADesktopSaysThatItCannotBind) {
    tap("Button_set");
    tap("Button_setaccount");
    tap("Button_facebook");
    EXPECT_THAT(toasts, ElementsAre(Language->KOREAUI.no_store_login));
}

TEST_F(KoreanCustomer, AGuestWhoIsKnownOnlyByTheDeviceCanPay) {
    settings.set("user_id", "");
    restartClient();
    tap("Button_pay");
    tapProduct(0);
    agree();
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 300);
}

TEST_F(KoreanCustomer, ThePosterIsHiddenForTodayOnly) {
    const Offer poster(Ways::noticePoster, [](const std::string&) { ScreenLayer::open<PosterKoreaLayer>(); });
    restartClient();
    tap("Image_danmu_kuang");
    EXPECT_TRUE(shows("Image_danmu_gou"));
    tap("Button_close");
    restartClient();
    pass(3);
    EXPECT_FALSE(shows("Image_danmu_kuang"));
    endClient();
    server.advance(7 * day);
    restartClient();
    waitFor("Image_danmu_kuang");
    EXPECT_FALSE(shows("Image_danmu_gou"));
}

}  // namespace
