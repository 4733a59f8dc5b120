#include "Shopping.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/DyPersent.h"
#include "app/Present/GiftRewardLayer.h"
#include "app/Present/PersentBuyLayer.h"
#include "app/net/NetEngine.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/ShopTexts.h"
#include "rules/Ids.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;
using namespace testing;

namespace {

using Gifts = Shopping;
struct GiftsInChina : Shopping {
    GiftsInChina() : Shopping({.edition = Country::China}) {}
};
struct GiftsInJapan : Shopping {
    GiftsInJapan() : Shopping({.edition = Country::Japan, .time = at({2025, 1, 4, 12})}) {}  // a Saturday
};

std::string left(int kind, int count) { return Language->persentui.persent_limitation_shop[kind](count); }

TEST_F(Gifts, ADailyPackSellsOutAndIsBackAtMidnight) {
    give(PROP_FRIEND_POINT, 100);
    tap("Button_present");
    tap("CheckBox_youqingdian");
    EXPECT_THAT(texts("Text_bluednum"), Contains("100"));
    EXPECT_FALSE(showsText(DyPersent->getMallData(4, 4006)->gift_name)) << "above the restaurant's level";
    buyPack("이웃의 레시피북");
    EXPECT_EQ(owned(PROP_FRIEND_POINT), 50);
    EXPECT_EQ(owned(50002), 1);
    EXPECT_FALSE(shows("Button_buy"));
    tapBeside();
    EXPECT_EQ(findAll("Image_buy3").size(), 1u);

    jump(day);
    settle();
    EXPECT_FALSE(shows("Image_buy3"));
    buyPack("이웃의 레시피북");
    EXPECT_EQ(owned(50002), 2);
}

TEST_F(Gifts, GoodsStandOneALineAndWhatComesAtOnceAboveWhatComesDaily) {
    tap("Button_present");
    openPack("코르크 월간 카드");
    EXPECT_EQ(text("Text_limit"), left(shops::byCard, 1));
    EXPECT_EQ(text("ScrollView_2/Text_num_M"), "X100");
    EXPECT_EQ(text("ScrollView_1/Text_num_M"), "X50");
    EXPECT_GT(middleOf("ScrollView_2/Text_num_M").y, middleOf("ScrollView_1/Text_num_M").y);
    tapBeside();

    tap("CheckBox_jinbi");
    openPack("장난감 상자");
    const auto goods = findAll("ScrollView_1/Image_quality");
    ASSERT_THAT(goods, SizeIs(2));
    EXPECT_EQ(middleOf(*goods[0]).x, middleOf(*goods[1]).x);
}

TEST_F(GiftsInChina, NothingIsSentWithoutMoneyConsentOrRest) {
    tap("Button_present");
    tap("CheckBox_jinbi");
    openPack("장난감 상자");
    tap("Button_buy");
    EXPECT_THAT(toasts, ElementsAre(Language->not_enough_prop(ConfigData->st_prop.at(PROP_GOLD_ID).name)));
    tapBeside();

    give(PROP_PINK_DIAMOND_ID, 199);
    tap("CheckBox_fenzuan");
    openPack("채용권 한 묶음");
    tap("Button_buy");
    pass(1);
    const engine::Vec2 buy = middleOf("Button_buy"), no = middleOf("Button_NO");
    tap("Button_NO");
    pass(1);
    for (const engine::Vec2 button : {buy, no, buy}) {
        holdAt(button, 0.1);
        for (int frames = 0; frames < 19; ++frames) step();  // until the dialog has just opened or closed
    }
    agree();
    tapAt(middleOf("Button_buy"));
    EXPECT_EQ(toasts.back(), Language->furnitureui.max_buy_times);
    pass(3);
    tap("Button_buy");
    agree();
    EXPECT_THAT(dialogs, ElementsAre(Language->persentui.buy_question, Language->persentui.buy_question,
                                     Language->persentui.buy_question, Language->payui.is_goto_pay));
    EXPECT_TRUE(shows("PayScreen"));
    EXPECT_EQ(sent<wire::CBuyMall>().size(), 1u);
}

TEST_F(Gifts, ALateReplyIsBookedOnThePackThatWasAskedFor) {
    wire::CBuyMall request;
    request.set_shop_id(3);
    request.set_gift_id(3101);
    network.holdsReplies = true;
    NetEngine->sendMessage(request);
    ScreenLayer::open<PersentBuyLayer>(*DyPersent->getMallData(3, 3102));
    pass(0.5);
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(DyPersent->getMallTimesData(3, 3101), 1);
    EXPECT_EQ(text("Text_limit"), left(1, 3));
}

TEST_F(Gifts, YesterdaysPurchaseTakesNothingFromTheNewDay) {
    jumpTo({2024, 5, 15, 23, 59, 50});
    settle();
    wire::CBuyMall request;
    request.set_shop_id(3);
    request.set_gift_id(3102);
    network.holdsReplies = true;
    NetEngine->sendMessage(request);
    pass(12);
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(DyPersent->getMallTimesData(3, 3102), 0);
}

TEST_F(Gifts, TheWeekCardIsSoldAgainWhenItsDaysAreOver) {
    give(PROP_PINK_DIAMOND_ID, 180);
    tap("Button_present");
    buyPack("코르크 주간 카드");
    for (const auto& [away, days] : {std::pair(0, 6), {5, 1}, {1, 0}}) {
        if (days) {
            endClient();
            server.advance(away * day);
            restartClient();
        } else {
            jump(away * day);  // the device sleeps over the last midnight
            settle();
        }
        EXPECT_EQ(DyPersent->week_card, days);
        EXPECT_EQ(DyPersent->purchasesLeft(*DyPersent->getMallData(2, 3002)), days ? 0 : 1);
    }
    tap("Button_present");
    buyPack("코르크 주간 카드");
    EXPECT_EQ(owned(PROP_PINK_DIAMOND_ID), 0);
}

TEST_F(Gifts, RedPointsGoOutWhenTheirShopWasSeenUntilTheNextDay) {
    tap("Button_present");
    EXPECT_FALSE(shows("Image_fenzuan_tip"));
    for (const char* tab : {"CheckBox_kejibi", "CheckBox_jinbi", "CheckBox_youqingdian"}) {
        EXPECT_TRUE(shows("Image_lb_tip"));
        tap(tab);
    }
    EXPECT_FALSE(shows("Image_lb_tip"));
    tap("Button_guanbi");
    EXPECT_FALSE(shows("Image_present_tip"));
    restartClient();
    EXPECT_FALSE(shows("Image_present_tip"));
    jumpTo({2024, 5, 16, 0, 0, 5});
    settle();
    EXPECT_TRUE(shows("Image_present_tip"));
}

TEST_F(Gifts, TheWarehouseExplainsOnHoldAndOpensTenAtMost) {
    const PropRow& box = ConfigData->st_prop.at(50006);
    give(box.config_id, 13);
    give(50010, 5);
    tap("Button_present");
    tap("CheckBox_ck");
    EXPECT_THAT(texts("ScrollView_libao/Text_num_M"), ElementsAre("13"));
    hold("Image_quality", 1, [&] {
        give(PROP_GOLD_ID, 1);
        EXPECT_TRUE(showsText(box.desc));
    });
    EXPECT_FALSE(showsText(box.desc));

    network.delay = {};
    for (const char* many : {"10", "3"}) {
        tap("Image_quality");
        EXPECT_EQ(text("Text_usenum2"), many);
        const engine::Vec2 use = middleOf("Button_use2");
        tap("Button_use2");
        waitFor("FileNode_item1");
        const engine::Vec2 beside{20, 20};
        holdAt(use, frame);
        EXPECT_TRUE(shows("FileNode_item1")) << "who has tapped twice still reads what he got";
        for (const char* part : {"FileNode_item1/Image_quality", "FileNode_item1/Text_name_M",
                                 "FileNode_item1/Text_num_M", "Image_tittlebg"}) {
            pass(0.5);
            tapAt(middleOf(part));
            EXPECT_TRUE(shows("FileNode_item1")) << "who reads what it is doesn't go on: " << part;
        }
        pass(0.5);
        tapAt(beside);
        EXPECT_FALSE(shows("FileNode_item1"));
    }
    EXPECT_EQ(owned(box.config_id), 0);
    EXPECT_TRUE(shows("Text_empty"));
}

TEST_F(Gifts, EveryBoxAndBookOpensForABeginner) {
    const std::vector<PropRow> props(ConfigData->st_prop.begin(), ConfigData->st_prop.end());
    tap("Button_present");
    tap("CheckBox_ck");
    for (const PropRow& gift : props) {
        if (!shops::isOpenable(gift)) continue;
        SCOPED_TRACE(gift.name);
        bool isRecipe = false;
        NetEngine->registerCallback<wire::SUseProp>(
            [&](const wire::SUseProp& found) { isRecipe = found.reward_datas(0).type() == RW_MENU; }, this);
        give(gift.config_id, 1);
        tap("ScrollView_libao/Image_quality");
        tap("Button_use1");
        waitFor("FileNode_item1");
        pass(3);
        EXPECT_EQ(owned(gift.config_id), 0);
        EXPECT_EQ(shows("Image_food"), isRecipe) << "a recipe is revealed";
        restartClient();
        for (const PropRow& found : props) {
            if (shops::isOpenable(found) && owned(found.config_id)) give(found.config_id, -owned(found.config_id));
        }
        tap("Button_present");
        tap("CheckBox_ck");
    }
}

TEST_F(GiftsInJapan, WhatWasInAGiftIsCountedPlainly) {
    ScreenLayer::open<GiftRewardLayer>(std::vector<Reward>{{RW_PROP, PROP_GOLD_ID, 40000}});
    EXPECT_EQ(text("FileNode_item1/Text_num_M"), "40000");
}

TEST_F(GiftsInJapan, TheWeekCountsItsSignInsAndStartsAnewOnMonday) {
    tap("Button_present");
    EXPECT_FALSE(shows("CheckBox_sc"));
    tap("CheckBox_qd");
    const auto gold = owned(PROP_GOLD_ID);
    tap("Button_sign");
    tap("Button_sign");
    EXPECT_EQ(owned(PROP_GOLD_ID), gold + 100000);
    EXPECT_THAT(toasts, Contains(Language->persentui.already_sign));
    EXPECT_FALSE(shows("Image_qd_tip"));

    jumpTo({2025, 1, 5, 23, 59, 50});
    settle();
    EXPECT_EQ(text("Text_desc"), "2024.12.30-2025.01.05");
    EXPECT_EQ(findAll("Image_yiqiandao").size(), 1u);
    EXPECT_TRUE(shows("Image_qd_tip"));
    network.holdsReplies = true;
    tap("Button_sign");
    pass(11);
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(owned(50010), 10);
    EXPECT_EQ(text("Text_desc"), "2025.01.06-2025.01.12");
    EXPECT_FALSE(shows("Image_yiqiandao")) << "Sunday's answer came on Monday";
}

}  // namespace
