// How arranging ends: the changes are saved, given up or cut off, or the room is built anew.
#include "Arranging.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/events/FurnitureEvents.h"
#include "app/texts/FurnitureTexts.h"
#include "shop.pb.h"

using namespace engine;
using testing::Each;

namespace {

TEST_F(Arranging, WhatWasLiftedOrHiddenForTheEditingComesBack) {
    arrange();
    EXPECT_FALSE(CTTileData->TileMapUI->descendant("Text_exp_M")->isShown());
    const AdornNode& table = select({4, 3});
    tap("Button_move");
    EXPECT_EQ(table.opacity(), 255) << "the spotlight no longer draws it";
    leave();
    EXPECT_TRUE(CTTileData->TileMapUI->descendant("Text_exp_M")->isShown());
}

TEST_F(Arranging, WhoEatsWhenTheRoomIsBuiltAnewHasPaid) {
    const auto somebodyEats = [] {
        return std::ranges::any_of(CTSearchCenter->teams(), [](const auto& team) {
            return team.second.anyIs(Customer::eating, Customer::eating);
        });
    };
    openForBusiness();
    const auto paysWhen = [&](const std::function<void()>& roomIsBuilt) {
        ASSERT_TRUE(playUntil(somebodyEats, 300));
        const auto sold = record().restaurant().sale_food_num();
        roomIsBuilt();
        EXPECT_GT(record().restaurant().sale_food_num(), sold);
        EXPECT_EQ(RoleData->player_info.sale_food_num, record().restaurant().sale_food_num());
    };
    paysWhen([&] { arrange(), leave(), settle(); });
    paysWhen([&] { grow(), awaitGrowth(); });
}

TEST_F(Arranging, WhoLeavesIsWarnedOnlyOfWhatIsNotSaved) {
    const auto isWarned = [this] {
        tap("Button_guanbi");
        const bool warned = dialogs.back() != Language->furnitureui.close_prop_layer;
        tap("Button_NO");
        waitUntilGone("Button_NO");
        return warned;
    };
    grow();
    awaitGrowth();
    arrange();
    AdornNode& raised = select({6, 1});
    tap("Button_uplvl");
    tap("Button_buy");
    settle();
    tapAt({40, 400});
    EXPECT_EQ(raised.level, 2);
    EXPECT_FALSE(isWarned());
    select({6, 1});
    tap("Button_cancel");
    EXPECT_TRUE(isWarned());
    save();
    EXPECT_FALSE(isWarned());
    toShop("goumai", "dishi");
    tap(onCard("초록 화분", "Button_buy"));
    EXPECT_TRUE(isWarned()) << "of the cart";
}

// The player has moved his plant, and a new one that is yet to be bought stands in its old place.
struct Exchanging : Arranging {
    Exchanging() { exchange(); }
    void exchange() {
        arrange();
        oldPlant = select({6, 1}).only_id;
        dragBy({-3, 0});
        tap("Button_sure");
        dragBy({3, 0});
    }
    void saveUntilPaid() {
        network.holdsReplies = true;
        confirm("Button_3");
        ASSERT_EQ(sent<wire::CShopping>().size(), 1u);
    }
    int oldPlant = 0;
};

TEST_F(Exchanging, ACutConnectionBuysNothingTwice) {
    saveUntilPaid();
    QvEventCenter->DispichEvent(QvEvent::SaveBtnCallfunc);
    cutConnection();
    network.holdsReplies = false;
    settle();
    EXPECT_EQ(sent<wire::CShopping>().size(), 1u);
    EXPECT_THAT(onServer({{plant, 1, 6, 1, 1}, {plant, 1, 3, 1, 1}}), Each(1));
    expectAgreement();
}

TEST_F(Exchanging, ARefusedPlacementSaysWhyAndCanBeSavedAgain) {
    const auto renumber = [&](int from, int to) {
        server.edit(playerId(), [&](save::Player& player) {
            std::ranges::find(*player.mutable_adorns(), from, &wire::AdornData::id)->set_id(to);
        });
    };
    renumber(oldPlant, 9999);
    save();
    tap("Button_OK");
    renumber(9999, oldPlant);
    save();
    EXPECT_THAT(onServer({{plant, 1, 6, 1, 1}, {plant, 1, 3, 1, 1}}), Each(1));
    EXPECT_EQ(RoleData->player_info.gold, startGold - plantPrice) << "paid once";
    expectAgreement();
}

TEST_F(Exchanging, MapAndServerAgreeHoweverASaveEnds) {
    enum Answer { granted, refused, lost } payment{}, places{};
    std::size_t heard = 0;
    network.refuses = [&] {
        if (std::exchange(heard, network.requests.size()) == network.requests.size())
            return false;  // a repeated request
        const int number = network.requests.back().number;
        const Answer answer = number == wire::numberOf<wire::CShopping>()    ? payment
                              : number == wire::numberOf<wire::CSetAdorns>() ? places
                                                                             : granted;
        network.holdsReplies |= answer == lost;
        return answer == refused;
    };
    const auto saveAndHear = [&] {
        tap("Button_3");
        waitFor("Button_YES");
        pass(0.5);
        tapAt(middleOf("Button_YES"));
        for (pass(2); network.holdsReplies; pass(2)) {
            cutConnection();
            network.holdsReplies = false;
        }
        settle();
        if (payment == refused || places == refused) tap("Button_OK");
    };
    const std::pair<const char*, std::function<void()>> ways[] = {{"gives up", [&] { leave(); }},
                                                                  {"tries again", [&] { saveAndHear(); }},
                                                                  {"logs in anew", [&] { restartClient(); }}};
    const save::Player before = record();
    for (const auto& answers : {std::pair{refused, granted}, {granted, refused}, {lost, lost}}) {
        for (const auto& [what, then] : ways) {
            SCOPED_TRACE(testing::Message() << answers.first << answers.second << what);
            std::tie(payment, places) = answers;
            saveAndHear();
            payment = places = granted;
            then();
            expectAgreement();
            EXPECT_TRUE(CTAdornData->GetAdornCheckData());
            server.edit(playerId(), [&](save::Player& player) {
                *player.mutable_adorns() = before.adorns();
                player.mutable_info()->set_gold(startGold);
            });
            restartClient();
            exchange();
        }
    }
}

TEST_F(Exchanging, AfterAnEndBetweenTheTwoAllIsAsHeSavedIt) {
    select({4, 1});
    tap("Button_cancel");
    saveUntilPaid();
    endClient();
    network.holdsReplies = false;
    startClient();
    enter();
    EXPECT_THAT(onServer({{plant, 1, 6, 1, 1}, {plant, 1, 3, 1, 1}, {tableFor1, 1, 0, 0, 0}}), Each(1));
    expectAgreement();
}

TEST_F(Exchanging, AGrowingRoomTakesTheSaveAlong) {
    tap("Image_showwall");
    preview("goumai", "qiang", "줄무늬 벽지");
    tap("Button_attribute");
    network.holdsReplies = true;
    grow();
    saveUntilPaid();
    network.holdsReplies = false;
    awaitGrowth();
    EXPECT_THAT(onServer({{plant, 1, 3, 1, 1}, {wallpaper, 1, 8, 7, 4}, {wallpaper, 1, 6, 8, 3}}), Each(1));
    EXPECT_TRUE(std::ranges::none_of(onMap(), &AdornNode::outMapState));
    expectAgreement();
}

TEST_F(Exchanging, AGrowingRoomWaitsUntilTheEditingIsSaved) {
    grow();
    awaitGrowth();
    EXPECT_EQ(CTTileData->Tile_M, 6);
    EXPECT_EQ(text("Image_moneybg/Text_1"), "2,000") << "the copy is still in the cart";
    save();
    awaitGrowth();
    EXPECT_EQ(CTTileData->Tile_M, 7);
    EXPECT_THAT(onServer({{plant, 1, 6, 1, 1}, {plant, 1, 3, 1, 1}}), Each(1));
    expectAgreement();
    AdornNode& pot = select({6, 1});
    dragBy({-1, 0});
    EXPECT_EQ(pot.Origin_Point, (TilePoint{5, 1})) << "the editing goes on";
}

TEST_F(Exchanging, AGrowingRoomWaitsUntilTheEditingIsLeft) {
    grow();
    awaitGrowth();
    leave();
    awaitGrowth();
    EXPECT_EQ(CTTileData->Tile_M, 7);
    EXPECT_TRUE(FurnitureData->isShopCarEmpty() && sent<wire::CShopping>().empty());
    EXPECT_TRUE(canTap("Button_arrange"));
    expectAgreement();
}

TEST_F(Arranging, OfTwoPiecesThatAnOlderSaveHasLeftOnOneCellTheNewerIsStored) {
    const int newer = onMapAt({6, 1})->only_id;
    server.edit(playerId(), [&](save::Player& player) {
        auto& piece = *std::ranges::find(*player.mutable_adorns(), newer, &wire::AdornData::id);
        piece.set_m(4);
    });
    restartClient();
    EXPECT_EQ(onServer().find(newer)->second, (Piece{plant, 1, 0, 0, 0}));
    EXPECT_EQ(onMapAt({4, 1})->prop_id, tableFor1);
    expectAgreement();
}

TEST_F(ArrangingInJapan, TheBackKeyAsksBeforeItGivesUp) {
    arrange();
    select({6, 1});
    tap("Button_cancel");
    pressBack();
    tap("Button_NO");
    waitUntilGone("Button_NO");
    toShop("cangku");
    pressBack();
    tap("Button_YES");
    waitFor("Button_arrange");
    awaitMap();
    expectAgreement();
}

}  // namespace
