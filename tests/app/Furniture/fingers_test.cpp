// Which piece a finger takes and moves, and what a second finger does meanwhile.
#include "Arranging.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTXunLu/CTPersonNode.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/FurnitureData.h"

using namespace engine;
using testing::Each;

namespace {

TEST_F(Arranging, AfterASwipeThroughTheGoodsPiecesCanStillBeMoved) {
    arrange();
    toShop("goumai", "zhuoyi");
    const Vec2 goods = middleOf("ScrollView_2");
    dragAt(goods, goods - Vec2{300, 0});
    tap("Button_down");
    waitFor("Button_furniture");
    AdornNode& pot = select({6, 1});
    dragBy({-1, 0});
    EXPECT_EQ(pot.Origin_Point, (TilePoint{5, 1}));
}

TEST_F(Arranging, APieceIsSavedWhereItStandsWhereverAnotherFingerRests) {
    constexpr int thumb = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    arrange();
    AdornNode& pot = select({6, 1});
    touch.fingerDown(thumb, middleOf("Image_showwall"));
    dragBy({-1, 0});
    touch.fingerCancelled(thumb);
    const Vec2 from = onScreen(pot.Origin_Point), way = onScreen({5, 2}) - onScreen({6, 1});
    touch.fingerDown(0, from);
    touch.fingerDown(thumb, middleOf("Button_3"));
    for (const double share : {0.5, 1.0}) touch.fingerMoved(0, from + way * share), step();
    touch.fingerUp(0);
    touch.fingerCancelled(thumb);
    EXPECT_EQ(pot.Origin_Point, (TilePoint{4, 2}));
    tap("Button_move");
    save();
    EXPECT_THAT(onServer({{plant, 1, 4, 2, 1}}), Each(1));
    expectAgreement();
}

TEST_F(Arranging, APieceThatIsTriedIsChosenAlsoWhenTheMapWasMovedBesideARestingThumb) {
    constexpr int thumb = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    arrange();
    touch.fingerDown(thumb, middleOf("Image_showwall"));
    dragAt({300, 400}, {400, 400});
    touch.fingerCancelled(thumb);
    preview("goumai", "dishi", "초록 화분");
    EXPECT_TRUE(selected());
}

TEST_F(Arranging, AThumbThatHasMovedOnAButtonKeepsNoOtherFingerFromChoosing) {
    constexpr int thumb = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    arrange();
    const Vec2 button = middleOf("Image_showwall");
    touch.fingerDown(thumb, button);
    touch.fingerMoved(thumb, button + Vec2{8, 0});
    select({6, 1});
    touch.fingerCancelled(thumb);
}

TEST_F(Arranging, ATableWhoseFloorIsDraggedAwayTurnsRedThoughAnotherTapEndsTheDrag) {
    constexpr int dragging = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    arrange();
    select({2, 4});
    tap("Button_cancel");
    const AdornNode& table = select({6, 6});
    CTTileData->closeRing();
    CTTileData->getFloorNode(table.Origin_Point)->addCircleNode();
    pass(1);
    const Vec2 from = onScreen(table.Origin_Point), way = onScreen({2, 4}) - from;
    touch.fingerDown(dragging, from);
    for (const double share : {0.5, 1.0}) touch.fingerMoved(dragging, from + way * share), step();
    EXPECT_FALSE(table.outMapState) << "as long as the finger is down";
    tap("Image_showcomfort");
    CTTileData->closeRing();
    EXPECT_TRUE(table.outMapState);
    touch.fingerUp(dragging);
}

TEST_F(Arranging, ATileIsTakenOutOfTheCartOnceAlsoWhenAThumbHoldsItsRing) {
    constexpr int thumb = 1;
    preview("goumai", "diban", "마루 바닥");
    FurnitureData->addShopCarData(floorTile);
    ASSERT_TRUE(selected()->outMapState && FurnitureData->getShopCarNumber(floorTile) == 2);
    tap("CheckBox_brush");
    Loop::current()->dispatcher.fingerDown(thumb, CTChangeCircle::current()->worldPosition());
    tap("Button_cancel");
    Loop::current()->dispatcher.fingerUp(thumb);
    EXPECT_EQ(FurnitureData->getShopCarNumber(floorTile), 1);
}

TEST_F(Arranging, APieceStaysWhereItIsWhileItIsRaisedWhateverFingerHeldIt) {
    constexpr int thumb = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    arrange();
    const AdornNode& pot = select({6, 1});
    const Vec2 from = CTChangeCircle::current()->worldPosition(), way = onScreen({5, 1}) - onScreen({6, 1});
    touch.fingerDown(thumb, from);
    tap("Button_uplvl");
    for (const double share : {0.5, 1.0}) touch.fingerMoved(thumb, from + way * share), step();
    touch.fingerUp(thumb);
    EXPECT_EQ(pot.Origin_Point, (TilePoint{6, 1}));
}

// A button gets the tap that began on it, even if its ring is hidden by the time the finger is lifted.
TEST_F(Arranging, APieceInTheOtherHandIsPutDownBeforeAButtonActs) {
    constexpr int thumb = 1;
    Dispatcher& touch = Loop::current()->dispatcher;
    const auto dragWhileTapping = [&](const char* button, TilePoint way) {
        const AdornNode& piece = *selected();
        const Vec2 from = onScreen(piece.Origin_Point), path = onScreen(way) - onScreen({0, 0});
        const TilePoint goal = piece.Origin_Point + way;
        touch.fingerDown(thumb, middleOf(button));
        touch.fingerDown(0, from);
        for (const double share : {0.5, 1.0}) touch.fingerMoved(0, from + path * share), step();
        touch.fingerUp(thumb);
        if (selected()) EXPECT_TRUE(piece.Origin_Point == goal && piece.ground().x == goal.m) << button;
        touch.fingerMoved(0, from);
        touch.fingerUp(0);
        pass(1);
    };
    arrange();
    select({6, 1});
    dragWhileTapping("Button_uplvl", {-1, 0});
    EXPECT_TRUE(canTap("Button_closeSign"));
    tap("Button_closeSign");
    select({5, 1});
    dragWhileTapping("Button_turn", {0, 1});
    EXPECT_TRUE(canTap("Button_turn")) << "the ring is back";
    dragWhileTapping("Button_sure", {0, 2});
    dragWhileTapping("Button_cancel", {-1, 0});
    EXPECT_TRUE(FurnitureData->isShopCarEmpty()) << "that was the copy";

    select({2, 4});
    tap("Button_cancel");
    select({2, 3});
    dragWhileTapping("Button_attribute", {0, 1});
    EXPECT_EQ(CTTileData->floor_info.size(), 36u);
    EXPECT_TRUE(std::ranges::none_of(onMap(), &AdornNode::outMapState));
    save();
    EXPECT_THAT(onServer({{plant, 1, 5, 4, 2}, {floorTile, 1, 2, 3, 1}, {floorTile, 1, 2, 4, 1}}), Each(1));
    expectAgreement();
}

TEST_F(Arranging, APieceStaysUnderTheFingerAtEveryZoomAndTheRingRoundIt) {
    const double zoom = MainMapListener->getMapScale();
    const Vec2 corner = onScreen({1, 1});
    arrange();
    AdornNode& pot = select({6, 1});
    EXPECT_EQ(MainMapListener->getMapScale(), zoom);
    EXPECT_EQ(onScreen({1, 1}), corner) << "the player's view stays as it was";
    for (const TilePoint target : {TilePoint{1, 6}, {6, 6}, {1, 1}, {6, 1}, {2, 5}}) {
        dragBy(target - pot.Origin_Point);
        EXPECT_EQ(pot.Origin_Point, target) << "at zoom " << MainMapListener->getMapScale();
        EXPECT_LT((CTChangeCircle::current()->worldPosition() - onScreen(target)).length(),
                  90 * MainMapListener->getMapScale());
        Loop::current()->dispatcher.wheel({100, 600}, -2);
        pass(1);
    }
    EXPECT_LT(MainMapListener->getMapScale(), 0.7) << "the wheel zooms while the ring is open";
}

TEST_F(Arranging, WhatIsDrawnOfAPieceTakesTheTapAndNotWhatItHides) {
    constexpr Vec2 backOfFarChair{0.75, 0.8}, backOfNearChair{0.25, 0.75}, crown{0.5, 0.75};
    arrange();
    const auto expectTaken = [this](AdornNode& piece, const char* part, Vec2 place) {
        CTTileData->closeRing();
        const Node& picture = *piece.descendant(part);
        tapAt(picture.toWorld({place.x * picture.size().width, place.y * picture.size().height}));
        EXPECT_EQ(selected(), &piece) << part << " in direction " << piece.fix;
    };
    for (const auto& item : std::vector(CTTileData->Prop_info)) {
        AdornNode& piece = *item->node;
        if (piece.prop_id == plant) expectTaken(piece, "Image_table", crown);
        if (piece.prop_id != tableFor1) continue;
        for (int direction = 1; direction <= 4; ++direction) {
            const bool isFar = piece.fix <= 2;
            expectTaken(piece, isFar ? "Image_chair1_1" : "Image_chair1_2", isFar ? backOfFarChair : backOfNearChair);
            tap("Button_turn");
        }
    }
}

TEST_F(Arranging, TheFloorTileUnderTheFingerIsTakenUpToItsEdges) {
    arrange();
    const TilePoint cell{2, 3};
    for (const TilePoint next : {TilePoint{1, 3}, {3, 3}, {2, 2}, {2, 4}}) {
        CTTileData->closeRing();
        tapAt(onScreen(cell) + (onScreen(next) - onScreen(cell)) * 0.4);
        ASSERT_TRUE(selected());
        EXPECT_EQ(selected()->Origin_Point, cell) << "towards " << next.m << ", " << next.n;
    }
}

TEST_F(Arranging, WhoTapsAgainTakesThePieceBehind) {
    arrange();
    AdornNode& desk = select({1, 1});
    dragBy({1, 1});
    tap("Button_move");
    AdornNode& pot = select({6, 1});
    dragBy({-4, 0});
    tap("Button_move");
    for (AdornNode* taken : {&desk, &pot, &desk, &pot}) {
        const Node& picture = *pot.descendant("Image_table");
        tapAt(picture.toWorld({picture.size().width / 2, picture.size().height / 4}));
        EXPECT_EQ(selected(), taken);
        pass(1);
    }
    dragBy({-1, 0});
    EXPECT_EQ(pot.Origin_Point, (TilePoint{1, 1})) << "a drag still moves what is taken";
}

TEST_F(Arranging, TheStaffLetTheTapThroughToTheFurniture) {
    network.delay = {};  // no delay, so that the staff is at its posts in time
    openForBusiness();
    arrange();
    const auto staff = CTSearchPath->staffFigures();
    ASSERT_EQ(staff.size(), 3u);
    int pieces = 0;
    for (const CTPersonNode* figure : staff) {
        CTTileData->closeRing();
        tapAt(figure->toWorld({0, 20}));
        if (selected()) ++pieces;
        EXPECT_FALSE(CTTileData->CirclePerson->isVisible());
    }
    EXPECT_GE(pieces, 2) << "only the waiter may stand before free ground";
}

}  // namespace
