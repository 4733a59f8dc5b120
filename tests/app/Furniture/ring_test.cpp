// The ring round a chosen piece: its buttons, and what makes way for it.
#include "Arranging.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTGuide/GuideTarget.h"
#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Define.h"
#include "app/EscapeKey.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ChatEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/texts/FurnitureTexts.h"

using namespace engine;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;

namespace {

TEST_F(Arranging, PiecesAreMovedTurnedCopiedAndRemovedAndThenSavedAsOne) {
    arrange();
    AdornNode& table = select({4, 3});
    dragBy({-1, 0});
    const auto ringFromPiece = [&] { return CTChangeCircle::current()->position() - table.position(); };
    EXPECT_EQ(ringFromPiece(), (Vec2{-20, -30}));
    tap("Button_turn");
    EXPECT_EQ(ringFromPiece(), (Vec2{20, -30}));
    EXPECT_EQ(std::tuple(table.Origin_Point, table.fix, table.outMapState), std::tuple(TilePoint{3, 3}, 2, false));
    tap("Button_move");

    select({6, 1});
    tap("Button_sure");
    ASSERT_TRUE(selected() && selected()->outMapState && !selected()->only_id);
    EXPECT_FALSE(shows("Button_uplvl")) << "not bought yet";
    tap("Button_sure");
    EXPECT_THAT(toasts, Contains(Language->adorn.put_true_position));
    EXPECT_EQ(text("Image_moneybg/Text_1"), "2,000");
    save();
    EXPECT_EQ(dialogs.back(), Language->adorn.adorn_place_fail);
    tap("Button_OK");
    pass(0.5);
    select({6, 1});
    dragBy({-3, 0});
    tapAt({200, 650});
    EXPECT_FALSE(selected()) << "a tap beside the ring ends the selection";

    select({6, 6});
    tap("Button_cancel");
    EXPECT_FALSE(selected());
    save();
    EXPECT_EQ(toasts.back(), Language->adorn.save_succeed);
    EXPECT_EQ(text("Image_moneybg/Text_1"), "0");
    EXPECT_THAT(onServer({{tableFor1, 1, 3, 3, 2}, {plant, 1, 3, 1, 1}, {tableFor1, 1, 0, 0, 0}}), Each(1));
    expectAgreement();
    leave();
    EXPECT_TRUE(canTap("Button_arrange"));
    expectAgreement();
}

TEST_F(Arranging, TheTapThatLetsAPieceGoKeepsNoQuickOneFromTheNextPiece) {
    const Vec2 usualControl = middleOf("Button_market");  // hidden while the player arranges
    arrange();
    select({4, 3});
    for (int half = 0; half < 2; ++half) holdAt(onScreen({2, 6}), frame), pass(0.1);
    EXPECT_FALSE(selected()) << "a double click on bare ground picks up no floor";

    MainMapListener->panBy(usualControl - onScreen({4, 3}));
    onMapAt({6, 1})->addCircleNode();
    for (AdornNode* const expected : {static_cast<AdornNode*>(nullptr), onMapAt({4, 3})}) {
        holdAt(onScreen({4, 3}), frame);
        pass(0.25);
        EXPECT_EQ(selected(), expected);
    }
}

TEST_F(Arranging, EscapeLetsAPieceGoBeforeItLeaves) {
    arrange();
    select({6, 1});
    pressEscape();
    EXPECT_FALSE(selected() || Alert->isUp());
    pressEscape();
    EXPECT_TRUE(Alert->isUp());
}

TEST_F(Arranging, EachPieceKeepsItsNumbersWhileAnotherIsInTheHand) {
    arrange();
    const auto isNumbered = [](TilePoint cell) {
        const Node& numbers = *CTTileData->cell(cell)->Nature_Gird;
        return numbers.isVisible() && numbers.opacity() > 0;
    };
    select({6, 6});
    EXPECT_TRUE(isNumbered({4, 3}));
    const Vec2 grip = onScreen({6, 6});
    holdAt(grip, 0.1, [&] {
        Loop::current()->dispatcher.fingerMoved(0, grip + Vec2{8, 0});
        step();
        EXPECT_TRUE(isNumbered({4, 3}));
    });
}

TEST_F(Arranging, TheCellByWhichGuestsJudgeTheRoomSaysItsEnvironment) {
    const TilePoint entry = CTWallData->entryCell();
    const auto says = [entry] {
        const auto* cell = CTTileData->cell(entry);
        const Node* mark = cell->Nature_Gird.get();
        if (!mark || !mark->isVisible()) return std::string("nothing");
        const auto& environment = dynamic_cast<const Label&>(*mark->child("HJ"));
        EXPECT_EQ(environment.text(), std::to_string(cell->HJ_num));
        EXPECT_GT(mark->z(), CTWallData->Wall_Prop_info.back()->z()) << "the door covers it";
        return std::string(environment.isVisible() ? "environment" : "") +
               (mark->child("SS")->isVisible() ? " comfort" : "");
    };
    arrange();
    EXPECT_EQ(says(), "environment");
    select({4, 3});
    dragBy(entry - TilePoint{4, 3});
    EXPECT_EQ(says(), "environment comfort") << "of the chair that stands there";
    dragBy({-1, 0});
    EXPECT_EQ(says(), "environment");
    tap("Button_move");
    tap("Image_showwall");
    EXPECT_EQ(says(), "environment");
    tap("Image_showenvironment");
    EXPECT_EQ(says(), "nothing");
    tap("Image_showenvironment");
    EXPECT_EQ(says(), "environment");
    leave();
    EXPECT_EQ(says(), "nothing");
}

TEST_F(Arranging, FromFarAwayTheRingsButtonsAreStillAsLargeAsAFinger) {
    arrange();
    for (int step = 0; step < 20; ++step) Loop::current()->dispatcher.wheel({100, 600}, -0.5);
    const AdornNode& table = select({4, 3});
    for (const Vec2 beside : {Vec2{28, 0}, {0, 28}, {-28, 0}, {0, -28}}) {
        const int before = table.fix;
        tapAt(middleOf("Button_turn") + beside);
        EXPECT_NE(table.fix, before) << beside.x << ", " << beside.y;
    }
    dragBy({-1, 0});
    EXPECT_EQ(table.Origin_Point, (TilePoint{3, 3})) << "between them it can be dragged";
}

// Runs on a long phone and on a tablet.
struct OnAnyScreen : Arranging, testing::WithParamInterface<Size> {
    OnAnyScreen() : Arranging(Country::Korea, GetParam()) {}

    static void panTo(const Node& thing, Vec2 place) {
        const Vec2 pan = CTTileData->TileMapUI->parent()->parent()->position();
        const Vec2 target = pan + (place - thing.worldPosition()) * (1 / MainMapListener->getMapScale());
        MainMapListener->setMapPos(target.x, target.y);
    }
    // Opens the ring with its piece or worker at many places of the screen. Returns the buttons that a finger can't
    // reach, and where.
    std::string outOfReach(const Node& thing, MapRing& ring, const std::function<void()>& open) {
        const Node& layout = *ring.descendant("Image_1")->parent();
        std::string found;
        for (const double across : {0.1, 0.35, 0.65, 0.9}) {
            for (const double up : {0.1, 0.35, 0.65, 0.9}) {
                panTo(thing, {across * GetParam().width, up * GetParam().height});
                open();
                const Vec2 opened = ring.worldPosition();
                step();
                if ((ring.worldPosition() - opened).length() > 10) found += formatted("jumps at {}, {}\n", across, up);
                for (const auto& part : layout.children()) {
                    const auto* button = dynamic_cast<const Widget*>(part.get());
                    if (button && button->isVisible() && button->isTouchEnabled() && !canTap(*button))
                        found += formatted("{} at {}, {}\n", button->name(), across, up);
                }
                ring.Clean();
            }
        }
        return found;
    }
};

TEST_P(OnAnyScreen, EachButtonOfARingIsInReachWhereverItsPieceOrWorkerStands) {
    openForBusiness();
    auto& staffRing = dynamic_cast<CTPersonCircle&>(*CTTileData->CirclePerson);
    CTPersonNode& waiter = *CTSearchPath->staffFigures().back();
    EXPECT_EQ(outOfReach(waiter, staffRing, [&] { staffRing.SetPersonCircle(waiter, 3); }), "");
    arrange();
    for (AdornNode* piece : {CTTileData->getFloorNode({3, 3}), CTWallData->getWallNode({0, 3}), onMapAt({4, 3})})
        EXPECT_EQ(outOfReach(*piece, *CTTileData->CircleNode, [&] { piece->addCircleNode(); }), "");
    for (const char* control : {"Button_guanbi", "Image_showwall", "Button_3"})
        EXPECT_TRUE(canTap(control)) << control << " comes back";
}

TEST_P(OnAnyScreen, APieceFollowsTheFingerAlsoWhereItsRingHasMovedInwards) {
    arrange();
    const std::pair<AdornNode*, TilePoint> drags[] = {{onMapAt({6, 1}), {-2, 1}},
                                                      {CTTileData->getFloorNode({2, 3}), {1, 2}},
                                                      {CTWallData->getWallNode({0, 2}), {0, 3}}};
    const Vec2 upperEdge{GetParam().width / 2, GetParam().height - 60}, leftEdge{60, GetParam().height / 2};
    for (const Vec2 edge : {upperEdge, leftEdge}) {
        for (const auto& [piece, way] : drags) {
            CTTileData->closeRing();
            panTo(*piece, edge - piece->middle());
            piece->addCircleNode();
            const Vec2 grip = CTChangeCircle::current()->worldPosition();
            EXPECT_GT((piece->parent()->toWorld(piece->position() + piece->middle()) - grip).length(), 40);
            const TilePoint there = edge == upperEdge ? way : TilePoint{} - way, goal = piece->Origin_Point + there;
            dragAt(grip, grip + onScreen(there) - onScreen({0, 0}));
            EXPECT_EQ(piece->Origin_Point, goal);
        }
    }
}

TEST_P(OnAnyScreen, ADoorThatIsTriedIsSeenAlsoInTheLargestRoom) {
    RoleData->player_info.ct_level = Max_CT_Level;
    CTTileData->Tile_M = CTTileData->Tile_N = 20;
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
    awaitMap();
    preview("goumai", "men", "나무 문");
    const Node& door = *selected();
    EXPECT_TRUE((Rect{0, 0, GetParam().width, GetParam().height}).contains(door.toWorld(selected()->middle())));
    EXPECT_LT((door.toWorld(selected()->middle()) - CTChangeCircle::current()->worldPosition()).length(), 60);
}

INSTANTIATE_TEST_SUITE_P(Rings, OnAnyScreen, testing::Values(Size{1560, 720}, Size{1200, 900}));

struct ArrangingOnALongPhone : Arranging {
    ArrangingOnALongPhone() : Arranging(Country::Korea, {1560, 720}) {}
};

TEST_F(ArrangingOnALongPhone, TheTotalsMakeWayForTheRingAtTheFrontOfTheRoom) {
    arrange();
    const Vec2 usual = middleOf("Button_3");
    MainMapListener->panBy({0, 110 - onScreen({6, 6}).y});
    select({6, 6});
    tap("Button_sure");
    EXPECT_TRUE(selected() && !selected()->only_id) << "the copy";
    EXPECT_TRUE(canTap("Button_3") && canTap("Button_turn")) << "both stay in reach";
    EXPECT_NE(text("Image_moneybg/Text_1"), "0");
    tap("Button_move");
    EXPECT_FALSE(selected());
    EXPECT_EQ(middleOf("Button_3"), usual) << "at once: nobody's next tap misses it";
}

TEST_F(ArrangingOnALongPhone, WhatMadeWayForARingComesBackOnceItsPieceIsDraggedAwayOrAtATap) {
    const Vec2 corner = middleOf("Button_more");
    MainMapListener->panBy({0, 60 - onScreen({6, 5}).y});
    onMapAt({6, 5})->addCircleNode();
    EXPECT_FALSE(shows("Button_arrange"));
    for (int half = 0; half < 2; ++half) holdAt(corner, frame), pass(0.1);
    EXPECT_TRUE(canTap("Button_arrange")) << "a double click beside the ring closes it, and presses nothing";
    onMapAt({6, 5})->addCircleNode();
    tap("Button_manadge");
    EXPECT_TRUE(canTap("Button_arrange"));

    arrange();
    AdornNode& pot = *onMapAt({6, 1});
    MainMapListener->panBy(Vec2{1350, 400} - onScreen({6, 1}));
    pot.addCircleNode();
    EXPECT_FALSE(shows("Image_showwall"));
    dragBy({-5, 5});
    EXPECT_EQ(pot.Origin_Point, (TilePoint{1, 6}));
    EXPECT_TRUE(canTap("Image_showwall"));
}

TEST_F(ArrangingOnALongPhone, AnAnnouncementPassesBesideARing) {
    DyChat->SystemChatData.push_back({.talk = "한정 메뉴가 시작됐어요."});
    QvEventCenter->DispichEvent(QvEvent::UpdataSystemCell);
    const Rect strip = *placeOf(&find("FileNode_announcement/Image_baseMap_01"));
    for (const double below : {60, 120, 180}) {
        MainMapListener->panBy(Vec2{strip.x + strip.width / 2, strip.y - below} - onScreen({4, 1}));
        onMapAt({4, 1})->addCircleNode();
        const Rect now = *placeOf(&find("FileNode_announcement/Image_baseMap_01"));
        for (const char* button : {"Button_turn", "Button_uplvl", "Button_sure", "Button_move", "Button_cancel"})
            EXPECT_FALSE(placeOf(&find(button))->intersects(now)) << button << ' ' << below;
        CTTileData->closeRing();
    }
    EXPECT_EQ(*placeOf(&find("FileNode_announcement/Image_baseMap_01")), strip);
}

TEST_F(ArrangingOnALongPhone, WallpaperThatIsTriedHasItsBrushInReach) {
    preview("goumai", "qiang", "줄무늬 벽지");
    EXPECT_TRUE(canTap("CheckBox_brush"));
}

TEST_F(Arranging, TheBrushAndFillAllLayWhatIsStoredBeforeTheyBuy) {
    const Pieces before = onServer();
    arrange();
    confirm("Image_clearfloor");
    EXPECT_TRUE(CTTileData->Prop_info.front()->node->outMapState);
    preview("cangku", "diban", "마루 바닥");
    tap("CheckBox_brush");
    const Vec2 start = onScreen(selected()->Origin_Point), end = onScreen(selected()->Origin_Point + TilePoint{3, 0});
    holdAt(start, 0.1, [&] { Loop::current()->dispatcher.fingerMoved(0, end); });  // within one frame
    pass(1);
    EXPECT_EQ(CTTileData->floor_info.size(), 4u);
    dragBy({-1, 0});
    EXPECT_FALSE(selected()) << "the stroke ended on a covered cell";
    select({3, 1});
    tap("Button_sure");
    ASSERT_TRUE(selected()->outMapState);
    tapAt(CTChangeCircle::current()->worldPosition());
    EXPECT_FALSE(selected()) << "a tap takes the red copy away, too";
    select({3, 1});
    tap("Button_attribute");
    EXPECT_EQ(CTTileData->floor_info.size(), 36u);
    EXPECT_TRUE(FurnitureData->isShopCarEmpty());
    EXPECT_TRUE(std::ranges::none_of(onMap(), &AdornNode::outMapState));

    preview("goumai", "qiang", "줄무늬 벽지");
    const auto papered = std::ssize(CTWallData->Wall_info) - 1;
    tap("Button_attribute");
    EXPECT_EQ(FurnitureData->getShopCarNumber(wallpaper), 23 - papered) << "all walls but the door's";
    confirm("Image_all");
    EXPECT_TRUE(onMap().empty() && FurnitureData->isShopCarEmpty());
    leave();
    EXPECT_EQ(onClient(), before);
    EXPECT_TRUE(sent<wire::CSetAdorns>().empty());
}

TEST_F(Arranging, AnArrowLeadsToTheUpgradeAndFloorsRiseTogether) {
    grow();
    awaitGrowth();
    const auto arrow = [] { return onScreen({6, 1}) + Vec2{0, 16} * MainMapListener->getMapScale(); };
    const double zoom = MainMapListener->getMapScale();
    Loop::current()->dispatcher.wheel(arrow(), -1);
    EXPECT_LT(MainMapListener->getMapScale(), zoom) << "the arrow leaves the wheel to the map";
    tapAt(arrow());
    ASSERT_TRUE(selected() && selected()->prop_id == plant);
    tap("Button_uplvl");
    EXPECT_FALSE(canTap("Button_mail")) << "the panel lies over the main screen's controls";
    tap("Button_buy");
    settle();
    EXPECT_THAT(std::vector({text("Node_item1/Text_lvbg"), text("Node_item2/Text_lvbg")}), ElementsAre("2", "3"));
    tap("Button_buy");
    EXPECT_EQ(toasts.back(), Language->furnitureui.not_ct_level(3));
    tapAt({40, 400});

    pass(1);
    tapAt(onScreen({4, 3}) + Vec2{-20, 6} * MainMapListener->getMapScale());
    confirm("Button_turn");  // works only while arranging, so the game asks whether to begin
    waitFor("Button_furniture");
    select({2, 4});
    tap("Button_uplvl");
    EXPECT_FALSE(canTap("Button_furniture"));
    EXPECT_EQ(text("Text_sjnum2_M") + " " + text("Button_buy/Text_num"), "36 36,000");
    pass(0.5);
    const auto gold = RoleData->player_info.gold;
    tapQuickly("Button_buy", 4);
    settle();
    EXPECT_EQ(gold - RoleData->player_info.gold, 36'000);
    EXPECT_THAT(onServer({{floorTile, 2, 1, 6, 1}}), Each(1)) << "by one level";
    tapAt({40, 400});
    EXPECT_EQ(select({2, 4}).level, 2) << "decorations answer again";
    leave();
    expectAgreement();
}

TEST_F(Arranging, TheSpeechBubbleLeadsToWhatCanBeRaised) {
    grow();
    awaitGrowth();
    ASSERT_TRUE(playUntil([&] { return showsText(Language->ButtonTalk[TalkQueues::upgradePossible + 1]); }));
    CTTileData->getFloorNode({1, 1})->addCircleNode();  // its ring leaves the bubble in sight
    tapAt(middleOf("FileNode_qipao/Text_1_M"));
    EXPECT_TRUE(selected() && !selected()->coversGround() && canTap("Button_uplvl"));
}

}  // namespace
