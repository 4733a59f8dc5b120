#include <random>

#include "Played.h"
#include "adorn.pb.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTXunLu/CTPersonCircle.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Define.h"
#include "app/EscapeKey.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/Ways.h"
#include "app/events/FurnitureEvents.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/scene/Loop.h"
#include "rules/Ids.h"
#include "server/save.pb.h"
#include "shop.pb.h"

using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

void PrintTo(TilePoint cell, std::ostream* out);  // in map_test.cpp

namespace {

constexpr int floorTile = 1010101, tableFor1 = 1010201, tableFor2 = 1010202, wallpaper = 1010501, plant = 1010703;
constexpr int door = 1010801;
constexpr std::int64_t startGold = 200'000, plantPrice = 2'000;

// A decoration as both sides can tell it: item, level, cell and direction; the last three 0 while it is stored.
using Piece = std::tuple<int, int, int, int, int>;
using Pieces = std::multimap<int, Piece>;  // by id

// A new restaurant of 6 x 6 cells: tables at (4, 1), (4, 3), (6, 5) and (3, 6), a plant at (6, 1), the way in at (6,
// 3).
struct Arranging : Played {
    explicit Arranging(Country edition = Country::Korea, Size screen = {1200, 800})
        : Played({.edition = edition, .screen = screen, .player = [](save::Player& player) {
                      player.mutable_info()->set_gold(startGold);
                      player.mutable_info()->set_pink_diamond(100);
                  }}) {}

    // ---- fingers ----
    void arrange() {
        tap("Button_arrange");
        waitFor("Button_furniture");
        pass(0.1);
    }
    void toShop(const std::string& tab, const std::string& category = "") {
        tap(shows("Button_furniture") ? "Button_furniture" : "Button_decorate");
        tap("CheckBox_" + tab);
        if (!category.empty()) tap("CheckBox_" + category);
    }
    Target onCard(const char* name, const char* control) {
        return within(rowWith(shows("ScrollView_3") ? "ScrollView_3" : "ScrollView_2", name), control);
    }
    void preview(const std::string& tab, const std::string& category, const char* name) {
        toShop(tab, category);
        tap(onCard(name, "Image_furniture"));
        waitFor("Button_furniture");
        pass(1);
    }
    static Vec2 onScreen(TilePoint cell) {
        return CTTileData->TileMapUI->toWorld(CTTileData->TileMapPointChangeForTouch(cell));
    }
    // Pans the map until no control covers its ring.
    static void lookAt(const AdornNode& piece) {
        const Size screen = Loop::current()->screenSize();
        MainMapListener->panBy(Vec2{screen.width / 2, screen.height / 2} -
                               piece.parent()->toWorld(piece.position() + piece.middle()));
    }
    AdornNode& select(TilePoint cell) {
        tapAt(onScreen(cell));
        pass(1);
        if (!selected()) throw std::runtime_error("nothing is selected: " + seen());
        return *selected();
    }
    void dragBy(TilePoint way) {
        const Vec2 from = onScreen(selected()->Origin_Point);
        dragAt(from, from + onScreen(way) - onScreen({0, 0}));
        pass(1);
    }
    void confirm(const Target& button) {
        tap(button);
        tap("Button_YES");
        ASSERT_TRUE(playUntil([] { return !Alert->isUp() || Loop::current()->scene()->descendant("Button_OK"); }));
        pass(0.8);
    }
    void save() {
        confirm("Button_3");
        settle();
    }
    void awaitMap() {
        pass(0.3);
        waitUntilGone("Image_loadingbg");
    }
    void leave() {
        confirm("Button_guanbi");
        awaitMap();
    }
    void openForBusiness() {
        server.edit(playerId(), [](save::Player& player) {
            for (int slot = 0; slot < 3; ++slot) player.mutable_staff(slot)->set_pet_id(player.pets(slot).pet_id());
            auto& dish = *player.add_menu();
            dish.set_menu_id(player.recipes(0).menu_id());
            dish.set_gird_id(1);
            dish.set_sale_gold(10);
        });
        restartClient();
    }
    void grow() { give(PROP_SCENE_EXP_ID, ConfigData->st_res_lv.find(RoleData->player_info.ct_level)->res_exp); }
    void awaitGrowth() {
        pass(1.5);  // the room grows once the main screen has been calm
        settle();
        awaitMap();
        // A new level is celebrated, but not while one arranges.
        (void)playUntil([this] { return shows("Button_OK"); }, 3);
        for (; shows("Button_OK"); pass(1.2)) tap("Button_OK");
    }

    // ---- what there is ----
    static AdornNode* selected() { return TileMapListener->selection(); }
    static std::vector<AdornNode*> onMap() {
        std::vector<AdornNode*> nodes;
        for (const auto& item : CTTileData->Prop_info) nodes.push_back(item->node.get());
        for (const auto& node : CTTileData->floor_info) nodes.push_back(node.get());
        for (const auto& node : CTWallData->Wall_info) nodes.push_back(node.get());
        for (const auto& node : CTWallData->Wall_Prop_info) nodes.push_back(node.get());
        return nodes;
    }
    static AdornNode* onMapAt(TilePoint cell) {  // what stands there
        for (const auto& item : CTTileData->Prop_info)
            if (item->node->Origin_Point == cell) return item->node.get();
        return nullptr;
    }
    static Pieces onClient() {
        Pieces pieces;
        for (const AdornNode* node : onMap()) {
            const auto [m, n] = node->Origin_Point;
            if (node->only_id) pieces.emplace(node->only_id, Piece{node->prop_id, node->level, m, n, node->fix});
        }
        for (const auto& [config_id, levels] : CTAdornData->OnBag_Adorn_Data) {
            for (const auto& [level, ids] : levels) {
                for (const int id : ids) pieces.emplace(id, Piece{config_id, level, 0, 0, 0});
            }
        }
        return pieces;
    }
    Pieces onServer() const {
        Pieces pieces;
        const save::Player player = record();
        for (const auto& adorn : player.adorns()) {
            const int placed = adorn.state() == 1;
            pieces.emplace(adorn.id(), Piece{adorn.config_id(), adorn.level(), placed * adorn.m(), placed * adorn.n(),
                                             placed * adorn.direction()});
        }
        return pieces;
    }
    int onServer(const Piece& piece) const {
        return static_cast<int>(std::ranges::count(onServer(), piece, &Pieces::value_type::second));
    }
    void expectAgreement() {
        EXPECT_EQ(onClient(), onServer());
        EXPECT_EQ(RoleData->player_info.gold, record().info().gold());
    }
};

// ---- several fingers, and fingers that are taken over ----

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
    EXPECT_EQ(onServer({plant, 1, 4, 2, 1}), 1);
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

// ---- the ring ----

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
    EXPECT_EQ(onServer({tableFor1, 1, 3, 3, 2}) + onServer({plant, 1, 3, 1, 1}) + onServer({tableFor1, 1, 0, 0, 0}), 3);
    expectAgreement();
    leave();
    EXPECT_TRUE(canTap("Button_arrange"));
    expectAgreement();
}

TEST_F(Arranging, EscapeLetsAPieceGoBeforeItLeaves) {
    arrange();
    select({6, 1});
    pressEscape();
    EXPECT_FALSE(selected() || Alert->isUp());
    pressEscape();
    EXPECT_TRUE(Alert->isUp());
}

TEST_F(Arranging, WhatWasLiftedOrHiddenForTheEditingComesBack) {
    arrange();
    EXPECT_FALSE(CTTileData->TileMapUI->descendant("Text_exp_M")->isShown());
    const AdornNode& table = select({4, 3});
    tap("Button_move");
    EXPECT_EQ(table.opacity(), 255) << "the spotlight no longer draws it";
    leave();
    EXPECT_TRUE(CTTileData->TileMapUI->descendant("Text_exp_M")->isShown());
}

TEST_F(Arranging, NothingButTheChosenPieceIsNumbered) {
    arrange();
    const auto isNumbered = [](TilePoint cell) { return CTTileData->cell(cell)->Nature_Gird->opacity() > 0; };
    for (const TilePoint piece : {TilePoint{4, 3}, {6, 6}}) {
        select(piece);
        EXPECT_FALSE(isNumbered({4, 3})) << "the ring's buttons are to be seen";
        const Vec2 grip = onScreen(piece);
        holdAt(grip, 0.1, [&] {
            Loop::current()->dispatcher.fingerMoved(0, grip + Vec2{8, 0});
            step();
            EXPECT_TRUE(isNumbered({4, 3}) == (piece == TilePoint{4, 3}));
        });
        CTTileData->closeRing();
        EXPECT_TRUE(isNumbered({4, 3}));
    }
    // Nor does what stands in another's way.
    select({4, 3});
    dragBy({0, -2});
    EXPECT_TRUE(selected()->outMapState);
    for (const bool isHeld : {true, false}) {
        EXPECT_FALSE(isNumbered({4, 1})) << (isHeld ? "held" : "let go");
        CTTileData->closeRing();
        pass(0.1);
    }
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

// A low phone and a tablet.
struct OnAnyScreen : Arranging, testing::WithParamInterface<Size> {
    OnAnyScreen() : Arranging(Country::Korea, GetParam()) {}

    // Opens the ring with its thing all over the screen, and names the buttons that no finger reaches there.
    std::string outOfReach(const Node& thing, MapRing& ring, const std::function<void()>& open) {
        const Node& layout = *ring.descendant("Image_1")->parent();
        const Node& ground = *CTTileData->TileMapUI->parent()->parent();
        std::string found;
        for (const double across : {0.1, 0.35, 0.65, 0.9}) {
            for (const double up : {0.1, 0.35, 0.65, 0.9}) {
                const Vec2 place{across * GetParam().width, up * GetParam().height};
                const Vec2 way = (place - thing.worldPosition()) * (1 / MainMapListener->getMapScale());
                MainMapListener->setMapPos(ground.position().x + way.x, ground.position().y + way.y);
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
    MainMapListener->panBy({0, 60 - onScreen({6, 5}).y});
    onMapAt({6, 5})->addCircleNode();
    EXPECT_FALSE(shows("Button_arrange"));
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
    confirm("Button_turn");  // not outside an editing: he is asked to begin one
    waitFor("Button_furniture");
    select({2, 4});
    tap("Button_uplvl");
    EXPECT_FALSE(canTap("Button_furniture"));
    EXPECT_EQ(text("Text_sjnum2_M") + " " + text("Button_buy/Text_num"), "36 36,000");
    tap("Button_buy");
    settle();
    EXPECT_EQ(onServer({floorTile, 2, 1, 6, 1}), 1);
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
    network.delay = {};  // they are to stand at their posts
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

// ---- the shop ----

TEST_F(Arranging, TheCartBuysForTheMapAndTheWarehouseAndWhatIsStoredCanBeSold) {
    preview("goumai", "dishi", "초록 화분");
    dragBy({2, 0});
    toShop("goumai", "dishi");
    for (int i = 0; i < 4; ++i) tap(onCard("초록 화분", "Button_buy"));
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

    // What has only just been taken off the map still stands there for the server.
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
    toShop("goumai", "dishi");
    tap(onCard("초록 화분", "Button_buy"));
    tap(onCard("초록 화분", "Image_furniture"));
    waitFor("Button_furniture");
    pass(1);
    EXPECT_EQ(text("Image_moneybg/Text_1"), "2,000");

    // More than one may own: by name, though all but one lie in the cart only.
    const auto& pot = *ConfigData->st_res_furniture.find(plant);
    while (FurnitureData->getShopCarNumber(plant) < pot.max_num) FurnitureData->addShopCarData(plant);
    RoleData->player_info.gold = 1'000'000;
    dragBy({2, 0});
    save();
    EXPECT_EQ(dialogs.back(), pot.furniture_name + Language->adorn.maxn_nums + std::to_string(pot.max_num));
    EXPECT_TRUE(sent<wire::CShopping>().empty());
}

TEST_F(Arranging, FurnitureWhoseFloorIsTakenAwayTurnsRed) {
    arrange();
    confirm("Image_clearfloor");
    preview("goumai", "diban", "마루 바닥");
    tap("Button_attribute");
    const auto isRed = [] { return std::ranges::any_of(onMap(), &AdornNode::outMapState); };
    EXPECT_FALSE(isRed());
    CTTileData->getFloorNode({2, 4})->addCircleNode();
    tap("Button_attribute");
    EXPECT_EQ(toasts.back(), Language->adorn.nothing_bare);
    const AdornNode& corner = select({6, 6});
    ASSERT_EQ(corner.type_id, FURNITURE_TABLE);
    CTTileData->closeRing();
    lookAt(corner);
    CTTileData->getFloorNode(corner.Origin_Point)->addCircleNode();
    tap("Button_cancel");
    EXPECT_TRUE(corner.outMapState);
}

TEST_F(Arranging, WhatKeepsHimFromSavingIsTestedAnewAndComesIntoSight) {
    constexpr int window = 1010601;
    arrange();
    const auto hang = [&](int config_id, TilePoint cell, int side) {
        auto copy = CTAdornData->takeCopy(ConfigData->st_res_furniture.at(config_id).furniture_type, config_id);
        copy->m = cell.m, copy->n = cell.n, copy->direction = side;
        const auto node = CTAdornCenter->build(*copy, ConfigData->st_res_furniture.at(config_id).furniture_type);
        CTTileData->TileMapUI->addChild(node);
        CTAdornData->AddLocalData(*node);
        return node;
    };
    const TilePoint front{3, 7};
    ASSERT_FALSE(CTWallData->Down_Wall_See);
    for (const int config_id : {wallpaper, window}) {
        const auto under = hang(config_id, front, 3), over = hang(config_id, front, 3);
        EXPECT_TRUE(!under->outMapState && over->outMapState);
        MainMapListener->panBy({-3000, -3000});
        confirm("Button_3");
        tap("Button_OK");
        EXPECT_TRUE(over->isVisible());
        const Size screen = Loop::current()->screenSize();
        EXPECT_TRUE((Rect{100, 100, screen.width - 200, screen.height - 200}).contains(over->worldPosition()));
        CTWallData->restoreFrontWalls();  // as at the end of the editing
        EXPECT_FALSE(CTWallData->Down_Wall_See) << "the main screen has no switch for them";
        CTAdornData->takeOffMap(*under);
        CTTileData->retestPieces();
        EXPECT_FALSE(over->outMapState);
    }
    save();
    expectAgreement();
}

TEST_F(Arranging, ARedPieceTakesItsCellsOnceTheyAreFreeAndFloored) {
    arrange();
    const auto choose = [](AdornNode& piece) {
        CTTileData->closeRing();
        lookAt(piece);
        piece.addCircleNode();
    };
    AdornNode& table = select({4, 1});
    const TilePoint second = table.Origin_Point + table.covered() - TilePoint{1, 1};
    AdornNode& pot = *onMapAt({6, 1});
    choose(pot);
    dragBy(second - pot.Origin_Point);
    EXPECT_TRUE(pot.outMapState);
    choose(table);
    tap("Button_turn");
    EXPECT_FALSE(pot.outMapState);

    const auto isRed = [] { return std::ranges::any_of(onMap(), &AdornNode::outMapState); };
    choose(*CTTileData->getFloorNode({1, 1}));
    tap("Button_cancel");
    EXPECT_TRUE(isRed());
    preview("goumai", "diban", "마루 바닥");
    EXPECT_FALSE(isRed()) << "the tile is laid";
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

    // Out of the cart, it is no longer selected either.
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
    constexpr int lawn = 1020101, tree = 1020704;  // 5 coins at level 3, 200 diamonds at level 4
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
        {{lawn, tree}, 0, 5, 200, 3, FurnitureDataModule::restaurantTooLow},
        {{lawn, tree}, 0, 5, 200, 4, FurnitureDataModule::payable},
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

// ---- what comes between purchase and placement ----

// A plant is to be bought for the cell of the one that he has, which is to move.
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
    EXPECT_EQ(onServer({plant, 1, 6, 1, 1}) + onServer({plant, 1, 3, 1, 1}), 2);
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
    EXPECT_EQ(onServer({plant, 1, 6, 1, 1}) + onServer({plant, 1, 3, 1, 1}), 2);
    EXPECT_EQ(RoleData->player_info.gold, startGold - plantPrice) << "paid once";
    expectAgreement();
}

TEST_F(Exchanging, MapAndServerAgreeHoweverASaveEnds) {
    enum Answer { granted, refused, lost } payment{}, places{};
    std::size_t heard = 0;
    network.refuses = [&] {
        if (std::exchange(heard, network.requests.size()) == network.requests.size()) return false;  // sent again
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
    EXPECT_EQ(onServer({plant, 1, 6, 1, 1}) + onServer({plant, 1, 3, 1, 1}), 2);
    EXPECT_EQ(onServer({tableFor1, 1, 0, 0, 0}), 1);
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
    EXPECT_EQ(onServer({plant, 1, 3, 1, 1}) + onServer({wallpaper, 1, 8, 7, 4}) + onServer({wallpaper, 1, 6, 8, 3}), 3);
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
    EXPECT_EQ(onServer({plant, 1, 6, 1, 1}) + onServer({plant, 1, 3, 1, 1}), 2);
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

struct ArrangingInJapan : Arranging {
    ArrangingInJapan() : Arranging(Country::Japan) {}
};

TEST_F(ArrangingInJapan, ASetIsNotNamedAfterOneOfItsPieces) {
    toShop("goumai");
    pass(1);
    EXPECT_TRUE(showsText("月の庭"));
    EXPECT_FALSE(showsText("・"));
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

// ---- whatever the player does ----

int fromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

struct Whimsical : Arranging {
    int below(int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); }
    TilePoint anyCell() { return {below(CTTileData->Tile_M + 1), below(CTTileData->Tile_N + 1)}; }
    // Of the map, where no control lies; on a cell or on what rises above it.
    Vec2 anyPoint() {
        for (;;) {
            const Vec2 point = onScreen(anyCell()) + Vec2{0, below(3) ? 0.0 : 90.0};
            if (Rect{40, 120, 1000, 580}.contains(point)) return point;
            lookAt(*onMap().front());
        }
    }
    bool tapIfThere(const Target& target) {
        if (!canTap(target)) return false;
        tap(target);
        return true;
    }
    // Until nothing stands between him and the editing.
    void calmDown() {
        do {
            settle();
            awaitMap();
            pass(0.5);
        } while (tapIfThere("Button_OK") || tapIfThere("Button_NO") || Alert->isUp());
    }

    void arrangeAgain() {
        while (!canTap("Button_arrange")) calmDown();  // a new level may be celebrated at any moment
        arrange();
    }

    void useRing() {
        if (below(2)) {
            const Vec2 from = CTChangeCircle::current()->worldPosition();
            const Vec2 to = from + onScreen(anyCell()) - onScreen(selected()->Origin_Point);
            return below(3) ? dragAt(from, to) : dragWithTwoFingers(from, to);
        }
        const char* buttons[] = {"Button_turn", "Button_sure",      "Button_cancel",  "Button_move",
                                 "Button_move", "Button_attribute", "CheckBox_brush", "Button_uplvl"};
        tapIfThere(buttons[below(8)]);
        if (tapIfThere("Button_buy")) calmDown();
    }
    // The other one rests on something, presses it, or drags as well.
    void dragWithTwoFingers(Vec2 from, Vec2 to) {
        const char* controls[] = {"Image_showwall", "Image_showcomfort", "Button_turn", "Button_cancel"};
        const char* control = controls[below(4)];
        const Vec2 other = below(2) && canTap(control) ? middleOf(control) : anyPoint();
        const bool isFirst = below(2), drags = below(2);
        Dispatcher& touch = Loop::current()->dispatcher;
        touch.fingerDown(isFirst, from);
        touch.fingerDown(!isFirst, other);
        step();
        for (const double share : {0.3, 0.7, 1.0}) {
            touch.fingerMoved(isFirst, from + (to - from) * share);
            if (drags) touch.fingerMoved(!isFirst, other + Vec2{200, 100} * share);
            if (share > 0.5 && below(3) == 0) touch.fingerUp(!isFirst);
            step();
        }
        const bool liftsFirst = below(2);
        touch.fingerUp(liftsFirst);
        step();
        touch.fingerUp(!liftsFirst);
    }
    void useShop() {
        const char *tabs[] = {"goumai", "goumai", "cangku", "gouwuche"},
                   *categories[] = {"diban", "zhuoyi", "qiang", "qiangshi", "dishi"};
        const int tab = below(4);
        toShop(tabs[tab], tab < 3 ? categories[below(5)] : "");
        pass(0.5);
        if (!shows("Node_empty")) {
            const char* controls[] = {"Button_buy", "Button_buy", "Button_lvlup", "Button_sellout"};
            tap(below(2) ? "Image_furniture" : controls[tab]);
            pass(0.6);
            tapIfThere("Button_YES");
            calmDown();
        }
        tapIfThere("Button_down");
        waitFor("Button_furniture");
    }
    // As a player would, he first clears away what is red.
    void saveSomehow() {
        for (AdornNode* node : onMap()) {
            if (!node->outMapState) continue;
            CTChangeCircle::current()->Clean();
            lookAt(*node);
            node->addCircleNode();
            if (selected()) tap("Button_cancel");
        }
        const int trouble = below(6);
        network.holdsReplies = trouble < 3;
        if (trouble == 0 && RoleData->player_info.ct_level < 5) grow();
        const auto told = std::ranges::count(toasts, Language->adorn.save_succeed);
        confirm("Button_3");
        if (trouble == 1) cutConnection();
        if (trouble == 2) return comeBack();
        network.holdsReplies = false;
        calmDown();
        const bool saved = std::ranges::count(toasts, Language->adorn.save_succeed) > told;
        if (!saved || CTAdornData->roomWaits) return giveUp();  // the room has grown after the save
        expectAgreement();
    }
    // The game ends, whatever is under way.
    void comeBack() {
        endClient();
        network.holdsReplies = false;
        startClient();
        enter();
        calmDown();
        expectAgreement();
        const auto found = CTAdornData->GetAdornCheckData();
        EXPECT_TRUE(found) << found.fault;
        for (const AdornNode* node : onMap()) EXPECT_FALSE(node->outMapState) << node->prop_id;
        arrangeAgain();
    }
    void giveUp() {
        leave();
        calmDown();
        expectAgreement();
        arrangeAgain();
    }
    void playOnce() {
        if (shows("Button_closeSign")) tapAt({100, 400});  // beside the upgrade
        const int whim = below(100);
        const bool ringIsInTheWay = !shows("Button_furniture") || !shows("Image_showwall");
        if (whim < 30 && ringIsInTheWay) CTTileData->closeRing();
        if (whim < 7) return saveSomehow();
        if (whim < 9) return giveUp();
        if (whim == 9 && below(3) == 0) return comeBack();
        if (whim < 10) return confirm(below(2) ? "Image_clearwall" : "Image_clearfloor");
        if (whim < 12) return cutConnection();
        if (whim < 13 && RoleData->player_info.ct_level < 5) return grow();
        if (whim < 15) return tap("Image_showwall");
        if (whim < 17) return give(PROP_GOLD_ID, 50'000);
        if (whim < 30) return useShop();
        if (selected()) return lookAt(*selected()), useRing();
        tapAt(anyPoint());
    }

    std::mt19937 random{static_cast<unsigned>(fromEnvironment("MONKEY_SEED", 16))};
};

// MONKEY_STEPS=10000 lets him play longer, MONKEY_SEED=7 otherwise.
TEST_F(Whimsical, MapWarehouseGoldAndServerAgreeAfterThousandsOfSteps) {
    const auto idsOf = [](const Pieces& pieces) {
        std::vector<int> ids;
        for (const auto& [id, piece] : pieces) ids.push_back(id);
        return ids;
    };
    arrange();
    for (int step = 1; step <= fromEnvironment("MONKEY_STEPS", 2000) && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        playOnce();
        calmDown();
        EXPECT_EQ(idsOf(onClient()), idsOf(onServer())) << "each piece is somewhere, and once";
        for (const AdornNode* node : onMap()) {
            if (node->only_id) continue;
            EXPECT_GE(FurnitureData->getShopCarNumber(node->prop_id), CTAdornData->getShopAdornNums(node->prop_id));
            EXPECT_THAT(CTAdornData->Local_Add_Adorn, Contains(node));
        }
    }
    leave();
    expectAgreement();
    restartClient();
    expectAgreement();
    EXPECT_GT(RoleData->player_info.ct_level, 2);
    for (const auto count : {sent<wire::CShopping>().size(), sent<wire::CSetAdorns>().size(),
                             sent<wire::CSaleAdorn>().size(), sent<wire::CAdornLevelUp>().size()})
        EXPECT_GE(count, 3u) << "his whims have tried everything";
}

}  // namespace
