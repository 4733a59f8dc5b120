// The furniture shop, its cart, and the warehouse.
#include "Arranging.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/Ways.h"
#include "app/texts/FurnitureTexts.h"
#include "shop.pb.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST_F(Arranging, TheHiddenListOfSetsMakesRoomForAnOpenOne) {
    arrange();
    find("Decorating").descendant("Node_left")->setVisible(true);
    tap("Button_themename");
    tap("Image_bg_noactive");
    EXPECT_EQ(text("Text_level1") + text("Text_level2"), "12");
    const auto rows = rowsOf("ScrollView_1");
    EXPECT_EQ(rows.at(0)->position().y - rows.at(1)->position().y, 220);
    tap("Image_bg_active");
    EXPECT_EQ(rows.at(0)->position().y - rows.at(1)->position().y, 60);
}

TEST_F(Arranging, TheCartBuysForTheMapAndTheWarehouseAndWhatIsStoredCanBeSold) {
    preview("goumai", "dishi", "초록 화분");
    dragBy({2, 0});
    toShop("goumai", "dishi");
    tapQuickly(onCard("초록 화분", "Button_buy"), 4);
    tap(onCard("꽃울타리", "Button_buy"));
    EXPECT_EQ(toasts.back(), Language->furnitureui.not_ct_level(2));
    tap("CheckBox_gouwuche");
    tap(onCard("초록 화분", "Button_sellout"));
    tap("Button_plus");
    tap("Button_YES");
    EXPECT_EQ(text("Text_buyNum") + " " + text("Image_moneybg/Text_1"), "3 6,000");
    EXPECT_EQ(CTAdornData->getShopAdornNums(plant), 1) << "those that stand nowhere go first";
    save();
    const auto purchase = sent<wire::CShopping>().at(0);
    std::vector<int> cells;
    for (const auto& line : purchase.buy_items()) cells.push_back(line.m());
    EXPECT_THAT(cells, ElementsAre(0, 0, 3));
    EXPECT_TRUE(sent<wire::CSetAdorns>().empty()) << "none of his own has moved";
    EXPECT_TRUE(shows("Node_empty"));

    tap("CheckBox_cangku");
    tap("CheckBox_dishi");
    tap(onCard("초록 화분", "Button_lvlup"));
    EXPECT_EQ(text("Text_price") + " " + text("Text_money_num"), "2 200");
    tap("Button_minus");
    tap("Button_YES");
    waitUntilGone("Button_YES");
    EXPECT_EQ(text("Text_buyNum"), "1");
    expectAgreement();

    // For the server, a piece that was taken off the map but not saved yet still stands there.
    tap("Button_down");
    waitFor("Button_furniture");
    select({6, 1});
    tap("Button_cancel");
    toShop("cangku", "dishi");
    EXPECT_EQ(text("Text_buyNum"), "2");
    tap(onCard("초록 화분", "Button_lvlup"));
    EXPECT_EQ(text("Text_price"), "1");
    tap("Button_YES");
    waitUntilGone("Button_YES");
    tap(onCard("초록 화분", "Button_lvlup"));
    EXPECT_EQ(toasts.back(), Language->furnitureui.not_save_furniture);
    EXPECT_FALSE(shows("Button_YES"));
}

TEST_F(Arranging, WhatLiesInTheCartIsTriedOutAndNotBoughtTwice) {
    arrange();
    toShop("goumai", "dishi");
    tap(onCard("초록 화분", "Button_buy"));
    tap("Button_down");
    waitFor("Button_furniture");
    EXPECT_EQ(text("Image_moneybg/Text_1"), "2,000") << "which saving there costs";
    toShop("goumai", "dishi");
    tap(onCard("초록 화분", "Image_furniture"));
    waitFor("Button_furniture");
    pass(1);
    EXPECT_EQ(text("Image_moneybg/Text_1"), "2,000");

    // More than a player may own: the message names the item, though all but one are only in the cart.
    const auto& pot = *ConfigData->st_res_furniture.find(plant);
    while (FurnitureData->getShopCarNumber(plant) < pot.max_num) FurnitureData->addShopCarData(plant);
    RoleData->player_info.gold = 1'000'000;
    dragBy({2, 0});
    save();
    EXPECT_EQ(dialogs.back(), pot.furniture_name + Language->adorn.maxn_nums + std::to_string(pot.max_num));
    EXPECT_TRUE(sent<wire::CShopping>().empty());
}

TEST_F(Arranging, SetsLeadToTheirGoodsAndADoorIsSeenWhenItIsTried) {
    tap("Button_decorate");
    tap(onCard("달빛정원", "Image_bg"));
    EXPECT_THAT(texts("Text_name"), testing::Each(HasSubstr("달빛정원\n")));
    tap(onCard("잔디 바닥", "Image_furniture"));
    EXPECT_EQ(toasts.back(), Language->furnitureui.not_reach_level_preview(3));
    tap("CheckBox_zhuti");
    EXPECT_THAT(texts("Text_name"), ElementsAre("꼬리작은주방", "달빛정원"));
    tap("CheckBox_men");
    tap(onCard("나무 문", "Image_furniture"));
    waitFor("Button_furniture");
    ASSERT_TRUE(selected() && selected()->isShown());
    EXPECT_FALSE(selected()->outMapState) << "it has taken the old one's place";
    EXPECT_FALSE(shows("Button_sure") || shows("Button_turn"));

    // Once the door is taken out of the cart, it is no longer selected either.
    toShop("gouwuche");
    confirm(onCard("나무 문", "Button_sellout"));
    EXPECT_EQ(CTAdornData->getShopAdornNums(door), 0);
    EXPECT_EQ(std::ranges::count(onMap(), door, &AdornNode::prop_id), 1) << "the old one is back";
    EXPECT_FALSE(CTWallData->Down_Wall_See) << "and its wall out of the way";
    tap("CheckBox_goumai");
    tap("CheckBox_men");
    tap(onCard("나무 문", "Image_furniture"));
    waitFor("Button_furniture");
    EXPECT_TRUE(CTWallData->Down_Wall_See);
    leave();
    EXPECT_FALSE(CTWallData->Down_Wall_See);
    EXPECT_FALSE(TileMapListener->getTouchListenerOnMain());

    Ways::furnitureShop(tableFor2);
    pass(1);
    const auto card = dynamic_cast<FurnitureLayer&>(*find("Decorating").children().front()).CheckGuide();
    ASSERT_TRUE(card);
    EXPECT_THAT(card->uimap.text("Text_name").text(), HasSubstr("2인 식탁"));
}

TEST_F(Arranging, TheCartSaysWhatKeepsItFromBeingBought) {
    // The lawn costs 5 coins, from restaurant level 3 on. The tree costs 200 diamonds, from level 9 on.
    constexpr int lawn = 1020101, tree = 1020704;
    const struct {
        std::vector<int> cart;
        int gold, coins, diamonds, level;
        FurnitureDataModule::Verdict verdict;
    } cases[] = {
        {{}, 0, 0, 0, 1, FurnitureDataModule::nothingToPay},
        {{plant, lawn}, 1999, 0, 0, 1, FurnitureDataModule::goldShort},
        {{plant, lawn, tree}, 2000, 2, 3, 1, FurnitureDataModule::diamondsForCoins},
        {{lawn}, 0, 2, 2, 3, FurnitureDataModule::coinsShort},
        {{lawn, tree}, 0, 5, 199, 1, FurnitureDataModule::diamondsShort},
        {{lawn, tree}, 0, 5, 200, 8, FurnitureDataModule::restaurantTooLow},
        {{lawn, tree}, 0, 5, 200, 9, FurnitureDataModule::payable},
    };
    auto& player = RoleData->player_info;
    for (const auto& [cart, gold, coins, diamonds, level, verdict] : cases) {
        FurnitureData->clearShopCarData();
        for (const int config_id : cart) FurnitureData->addShopCarData(config_id);
        std::tie(player.gold, player.adorn_coin, player.pink_diamond, player.ct_level) =
            std::tie(gold, coins, diamonds, level);
        EXPECT_EQ(FurnitureData->isClearShopCar(), verdict);
    }
}

TEST_F(Arranging, DiamondsPayForMissingCoinsOnceHeAgrees) {
    for (int level = 1; level < 3; ++level) {
        grow();
        awaitGrowth();
    }
    toShop("goumai", "zhuoyi");
    tap(onCard("달빛정원\n1인", "Button_buy"));
    EXPECT_TRUE(shows("FileNode_moneytip"));
    tap("Button_3");
    tap("Button_YES");
    ASSERT_TRUE(playUntil([&] { return showsText("다이아 20개"); }));
    EXPECT_TRUE(sent<wire::CShopping>().empty());
    tap("Button_YES");
    ASSERT_TRUE(playUntil([] { return RoleData->player_info.pink_diamond == 80; }));
    expectAgreement();
}

TEST_F(ArrangingInJapan, ASetIsNotNamedAfterOneOfItsPieces) {
    toShop("goumai");
    pass(1);
    EXPECT_TRUE(showsText("月の庭"));
    EXPECT_FALSE(showsText("・"));
}

}  // namespace
