#include <random>

#include "ClientTest.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/GuestData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/RestaurantEvents.h"
#include "engine/files/Files.h"
#include "engine/scene/TileMap.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widget.h"
#include "scene.pb.h"

using namespace engine;

bool operator==(const AdornMove& move, TilePoint cell) { return move.cell == cell; }
void PrintTo(TilePoint cell, std::ostream* out) { *out << "(" << cell.m << ", " << cell.n << ")"; }

namespace {

// A decoration that covers its cells and notes what it is asked to do.
struct Thing : StandingAdorn {
    Thing(int type, TilePoint origin, TilePoint size = {1, 1}) {
        type_id = type;
        Origin_Point = origin;
        Prop_Size = size;
        if (type != FURNITURE_FLOOR && type != FURNITURE_WALLPAPER) CTTileData->AddPropNode(*this);
    }
    void MoveTouchEvent(const AdornMove& move) override { moves.push_back(move.cell); }
    void EndTouchEvent() override { ++drops; }
    void showJudgeLayer() override { marked = true; }
    void hideJudgeLayer() override { marked = false; }
    void addCircleNode() override { TileMapListener->addNodeTouch(*this); }
    void MoveOnMapPos(TilePoint cell, bool) override {
        Origin_Point = cell;
        outMapState = false;
    }
    bool CheckOnBrushIndex() override { return false; }
    void setErrorTip(bool) override {}

    std::vector<std::optional<TilePoint>> moves;
    int drops = 0;
    bool marked = false;
};

struct MapTest : ClientTest {
    MapTest() {
        useGameFiles();
        Language.load();
        ConfigData->init();
        RoleData->player_info.guide = 10000;

        container = QVutil->createSceneNode("MainUI/Node_aMapbg");
        loop.enterScene(container.root);
        layer->setPosition(200, -480);
        layer->addChild(map);
        container["Image_1"].addChild(layer);
        CTTileData->TileMapUI = map;
        MainMapListener->initMap(container);
        TileMapListener->initOnHomeScene(container);
        TileMapListener->initOnTileLayer(*layer);
        room(6, 6);
    }
    ~MapTest() override {
        loop.clear();
        files = Files();
    }

    void room(int m, int n) {
        CTTileData->Tile_M = m;
        CTTileData->Tile_N = n;
        for (int x = 0; x < 25; ++x) {
            for (int y = 0; y < 25; ++y) CTTileData->buildCell({x, y});
        }
        CTWallData->initWall();
    }
    void block(std::initializer_list<TilePoint> cells) {
        for (const TilePoint cell : cells) CTTileData->cell(cell)->index = 1;
    }
    Ref<Thing> put(TilePoint origin, TilePoint size = {1, 1}, bool red = false) {
        auto thing = make<Thing>(FURNITURE_FLOOR_ORNAMENT, origin, size);
        thing->outMapState = red;
        map->addChild(thing);
        return thing;
    }
    // Puts a thing with a picture that can be tapped on this cell.
    Ref<Thing> tappable(TilePoint cell) {
        auto thing = put(cell);
        auto picture = make<Widget>();
        picture->setSize({80, 40});
        picture->setPosition(CTTileData->TileMapPointChangeForTouch(cell) - Vec2{40, 20});
        picture->setSwallow(false);
        onTap(*picture, [&thing = *thing] { thing.addCircleNode(); });
        thing->addChild(picture);
        return thing;
    }
    Vec2 onScreen(TilePoint cell) { return map->toWorld(CTTileData->TileMapPointChangeForTouch(cell)); }
    Vec2 pan() { return container["Image_1"].position(); }
    // Drags in a single move, so that a test can count the events.
    void moveOnce(Vec2 from, Vec2 way) {
        loop.dispatcher.fingerDown(0, from);
        loop.dispatcher.fingerMoved(0, from + way);
        step();
        loop.dispatcher.fingerUp(0);
    }
    // Moves two fingers on a line through the middle. Each distance is that of one finger from the middle.
    void pinch(double from, double to) {
        for (int finger : {0, 1}) loop.dispatcher.fingerDown(finger, {600 + (finger ? from : -from), 400});
        for (int finger : {0, 1}) loop.dispatcher.fingerMoved(finger, {600 + (finger ? to : -to), 400});
        step();
        for (int finger : {0, 1}) loop.dispatcher.fingerUp(finger);
    }

    LayoutMap container;
    Ref<Node> layer = make<Node>(), map = make<Node>();
};

TEST_F(MapTest, TouchesFindTheCellThatIsDrawnThere) {
    EXPECT_EQ(TileMapListener->TileMapPointChangeForTouch({1, 1}), (Vec2{1000, 940}));
    for (const double zoom : {1.4, 1.0, 0.63}) {
        container["Node_center"].setScale(zoom);
        MainMapListener->setMapPos(-137, 59);
        for (const TilePoint cell : {TilePoint{1, 1}, {6, 1}, {3, 17}, {24, 24}}) {
            const Vec2 middle = CTTileData->TileMapPointChangeForTouch(cell);
            for (const Vec2 corner : {Vec2{0, 19}, {0, -19}, {-38, 0}, {38, 0}})
                EXPECT_TRUE(TileMapListener->TouchPointChangeForTileMap(map->toWorld(middle + corner)) == cell);
        }
        // Just above the whole grid.
        EXPECT_TRUE(TileMapListener->TouchPointChangeForTileMap(map->toWorld({1000, 1001})) == TilePoint{});
    }
}

TEST_F(MapTest, TouchesFindThePieceOfWall) {
    room(6, 8);
    const auto at = [&](double x, double y) {
        return TileMapListener->TouchPointChangeForWallPos(map->toWorld({x, y}));
    };
    for (const bool front : {false, true}) {
        CTWallData->Down_Wall_See = front;
        for (const auto& [cell, wall] : CTWallData->WallMapData) {
            // The front walls hide all but the top of the back ones.
            const bool isFront = CTWallData->isFront(cell);
            const auto found = at(wall.x + 23, wall.y + (isFront ? 60 : 185));
            EXPECT_EQ(found == cell, front || !isFront) << cell.m << " " << cell.n;
        }
        EXPECT_TRUE(at(999.9, 1200) == (TilePoint{0, 1})) << "above the corner";
        EXPECT_FALSE(at(1000, 930).cell) << "on the floor";
    }
}

TEST_F(MapTest, WallsFrameTheRoomAndLeaveADoor) {
    EXPECT_EQ(CTWallData->WallMapData.size(), 24u);
    const TilePoint door{7, 3};
    EXPECT_EQ(CTWallData->Door_Point, door);
    const auto look = [&](TilePoint cell) { return CTWallData->cell(cell)->wallUI->isVisible(); };
    CTWallData->SetDownWallLook(false);
    EXPECT_TRUE(look({0, 1}) && look({6, 0}) && !look({7, 1}) && !look({1, 7}) && !look(door));
    CTWallData->SetDownWallLook(true);
    EXPECT_TRUE(look({7, 1}) && look({1, 7}) && !look(door));

    CTWallData->cell({0, 2})->index = 1;
    CTWallData->CleanAllMapWall();
    EXPECT_EQ(CTWallData->cell({0, 2})->index, 0);
    EXPECT_EQ(CTWallData->cell(door)->index, 1);
    room(7, 7);
    EXPECT_EQ(map->children().size(), 28u + 1) << "the old walls are gone; there is a lintel";
    EXPECT_EQ(CTWallData->Door_Point, (TilePoint{8, 4}));
}

TEST_F(MapTest, WhatStandsInFrontIsDrawnOverWhatStandsBehind) {
    room(20, 20);
    // A long row, put down from front to back, and a room full of things of different sizes.
    std::vector<Ref<Thing>> things;
    for (int m = 20; m >= 1; --m) things.push_back(put({m, 1}));
    std::mt19937 random(7);
    for (int m = 1; m <= 17; m += 3) {
        for (int n = 3; n <= 17; n += 3) things.push_back(put({m, n}, {1 + int(random() % 3), 1 + int(random() % 3)}));
    }
    // Red pieces may overlap, even in a circle. They are drawn over all other pieces.
    const std::vector<Ref<Thing>> red{put({2, 1}, {1, 3}, true), put({1, 2}, {3, 1}, true), put({1, 3}, {1, 1}, true),
                                      put({3, 1}, {1, 1}, true)};
    CTTileData->RefreshAllZorder();
    const auto& items = CTTileData->Prop_info;
    ASSERT_EQ(items.size(), things.size() + red.size());
    for (std::size_t i = 0; i < things.size(); ++i) {
        EXPECT_EQ(items[i]->node->z(), 40 * (std::int64_t(i) + 1));
        for (std::size_t j = i + 1; j < things.size(); ++j) EXPECT_FALSE(items[i]->standsBefore(*items[j]));
    }
    for (const auto& thing : red) EXPECT_GT(thing->z(), 40 * std::int64_t(things.size()));

    // Once the first piece is moved to the front corner, it covers the others.
    things[0]->Origin_Point = {20, 20};
    CTTileData->RefreshAllZorder(things[0].get());
    EXPECT_EQ(things[0]->z(), 40 * std::int64_t(things.size()));
    CTTileData->removePropData(*things[0]);
    EXPECT_EQ(CTTileData->Prop_info.size(), things.size() + red.size() - 1);
}

TEST_F(MapTest, PeopleWalkBetweenTheDecorations) {
    const auto behind = put({2, 2}, {2, 1}), front = put({5, 2});
    put({1, 1}, {1, 1}, true);  // a red piece is drawn over all others, but people in front of it are not
    block({{2, 2}, {3, 2}, {5, 2}});
    CTTileData->RefreshAllZorder();
    CTTileData->RefreshCellZorder();
    EXPECT_EQ(CTTileData->cell({1, 2})->z, 3);
    EXPECT_EQ(CTTileData->cell({4, 2})->z, 40 + 6);
    EXPECT_EQ(CTTileData->cell({6, 2})->z, 80 + 8);
}

TEST_F(MapTest, PathsAreShortAndAlwaysTheSame) {
    using Path = A_starModule::Path;
    const auto way = [](TilePoint from, TilePoint to, bool cached = false) {
        const auto path = A_star->findPath(from, to, cached);
        return path ? *path : Path{};
    };
    const std::pair<std::pair<TilePoint, TilePoint>, Path> free[] = {
        {{{1, 1}, {3, 3}}, {{1, 1}, {1, 2}, {1, 3}, {2, 3}, {3, 3}}},
        {{{3, 3}, {1, 1}}, {{3, 3}, {3, 2}, {3, 1}, {2, 1}, {1, 1}}},
        {{{7, 3}, {1, 1}}, {{7, 3}, {6, 3}, {6, 2}, {6, 1}, {5, 1}, {4, 1}, {3, 1}, {2, 1}, {1, 1}}},
        {{{4, 4}, {4, 4}}, {{4, 4}}},
        {{{4, 4}, {7, 4}}, {}},
        {{{9, 9}, {4, 4}}, {}}};
    for (const auto& [ends, path] : free) EXPECT_EQ(way(ends.first, ends.second), path);

    // A cached path also serves for the way back.
    const auto there = A_star->findPath({1, 1}, {3, 3}, true);
    EXPECT_EQ(way({3, 3}, {1, 1}, true), Path(there->rbegin(), there->rend()));
    EXPECT_EQ(A_star->findPath({1, 1}, {3, 3}, true), there);

    // Round a wall with one gap.
    block({{3, 1}, {3, 2}, {3, 3}, {3, 4}, {3, 5}});
    EXPECT_EQ(way({1, 1}, {5, 1}).size(), 15u);
    EXPECT_TRUE(way({1, 1}, {3, 3}, true).empty()) << "the goal is taken, whatever was known";
    A_star->LocalCacheToOfficial();
    EXPECT_EQ(A_star->getPathToCache({5, 1}, {1, 1})->size(), 15u);
    block({{3, 6}});
    EXPECT_TRUE(way({1, 1}, {5, 1}).empty());
}

TEST_F(MapTest, TheCameraStaysWithinItsBounds) {
    EXPECT_EQ(MainMapListener->getMapScale(), 1.4);
    EXPECT_EQ(pan(), (Vec2{0, 223}));
    // How far each finger is from the middle, before and after; the zoom; how far the map can then be panned.
    const struct {
        double from, to, zoom, x, y;
    } cases[] = {{200, 210, 1.4, 600.33, 481.33},
                 {140, 100, 1, 600.33, 481.33},
                 {100, 80, 0.8, 400.22, 421.17},
                 {80, 60, 0.6, 150.08, 240.67},
                 {80, 60, 0.6, 150.08, 240.67}};
    for (const auto& [from, to, zoom, x, y] : cases) {
        pinch(from, to);
        EXPECT_NEAR(MainMapListener->getMapScale(), zoom, 1e-9);
        for (const double side : {-1, 1}) {
            moveOnce({600, 400}, Vec2{side, side} * 5000);
            EXPECT_NEAR(pan().x, side * x, 0.01);
            EXPECT_NEAR(pan().y, side * y, 0.01);
        }
    }
    RoleData->player_info.ct_level = 5;
    MainMapListener->setMapPosForTile({4, 7});
    EXPECT_EQ(pan(), (Vec2{90, 105}));
}

TEST_F(MapTest, TheMapFollowsTheFinger) {
    for (const double zoom : {1.4, 0.9}) {
        container["Node_center"].setScale(zoom);
        MainMapListener->setMapPos(0, 0);
        moveOnce({600, 400}, {126, -63});
        EXPECT_EQ(pan(), (Vec2{126 / zoom, -63 / zoom}));
    }
}

TEST_F(MapTest, ATapSelectsAndADragDoesNot) {
    TileMapListener->setTouchListener(true);
    MainMapListener->setMapPos(0, 0);
    const auto first = tappable({2, 2}), second = tappable({4, 4});
    step();
    moveOnce(onScreen({2, 2}), {12, 0});
    EXPECT_FALSE(TileMapListener->selection()) << "the map was dragged";
    auto& touch = loop.dispatcher;
    touch.fingerDown(0, onScreen({2, 2}));
    touch.fingerDown(1, onScreen({4, 4}));
    touch.fingerMoved(1, onScreen({4, 4}) + Vec2{3, 0});
    for (const int finger : {0, 1}) touch.fingerUp(finger);
    EXPECT_FALSE(TileMapListener->selection()) << "the map was pinched";
    moveOnce(onScreen({2, 2}), {2, 0});
    EXPECT_EQ(TileMapListener->selection(), first.get());
    EXPECT_TRUE(first->marked);
    moveOnce(onScreen({4, 4}), {});
    EXPECT_EQ(TileMapListener->selection(), first.get()) << "one at a time";

    TileMapListener->CleanTouchNode();
    RoleData->player_info.guide = 799;
    moveOnce(onScreen({4, 4}), {});
    EXPECT_FALSE(TileMapListener->selection()) << "not in the first steps";
}

TEST_F(MapTest, TheSelectionFollowsOneFinger) {
    map->addChild(CTTileData->CircleNode = CTAdornCenter->ring());
    MainMapListener->setMapPos(0, 450);
    const Vec2 start = onScreen({2, 2}), end = onScreen({5, 1});
    const auto select = [](Thing& thing) {
        CTTileData->closeRing();
        thing.setPosition(CTTileData->TileMapPointChangeForTouch({2, 2}));
        thing.addCircleNode();
    };
    const auto thing = put({2, 2});
    select(*thing);
    moveOnce(start, end - start);
    EXPECT_TRUE(thing->moves.empty()) << "only while the restaurant is arranged";

    TileMapListener->setTouchListenerOnMain(true);
    thing->drops = 0;
    auto& touch = loop.dispatcher;
    touch.fingerDown(0, start);
    touch.fingerDown(1, onScreen({6, 6}));
    touch.fingerMoved(0, end);
    touch.fingerMoved(1, onScreen({5, 5}));
    touch.fingerUp(1);
    EXPECT_EQ(thing->drops, 0);
    touch.fingerUp(0);
    EXPECT_EQ(thing->moves, (std::vector<std::optional<TilePoint>>{TilePoint{3, -1}}));
    EXPECT_EQ(thing->drops, 1);

    const auto paper = make<Thing>(FURNITURE_WALLPAPER, TilePoint{0, 1});
    map->addChild(paper);
    select(*paper);
    const auto& wall = *CTWallData->cell({4, 0});
    moveOnce(start, map->toWorld({wall.x + 23, wall.y + 60}) - start);
    moveOnce(start, {20, 0});
    EXPECT_EQ(paper->moves, (std::vector<std::optional<TilePoint>>{TilePoint{4, 0}, std::nullopt}));
}

TEST_F(MapTest, FillsTheFloorWithWhatThePlayerHas) {
    constexpr int tile = 1010101;
    room(2, 3);
    CTAdornCenter->create = [](const AdornRecord& record, int type) {
        auto node = make<Thing>(type, TilePoint{record.m, record.n});
        node->only_id = record.id;
        node->level = record.level;
        node->prop_id = record.config_id;
        CTTileData->floor_info.push_front(node);
        return node;
    };
    CTTileData->cell({1, 1})->floor_index = 1;
    for (int id = 1; id <= 3; ++id) CTAdornData->addAdornToBag(tile, id, id);
    const auto selected = make<Thing>(FURNITURE_FLOOR, TilePoint{9, 9});
    selected->outMapState = true;
    CTTileData->OneForAllTitle(tile, selected.get());

    EXPECT_EQ(selected->Origin_Point, (TilePoint{1, 2}));
    std::vector<std::pair<TilePoint, int>> laid;
    for (const auto& node : CTTileData->floor_info) laid.emplace_back(node->Origin_Point, node->level);
    EXPECT_EQ(laid, (std::vector<std::pair<TilePoint, int>>{{{2, 2}, 1}, {{2, 1}, 2}, {{1, 3}, 3}}))
        << "the best ones first, and none where the shop has none";
    EXPECT_EQ(CTAdornData->Local_move_Adorn.size(), 3u);
    EXPECT_EQ(CTAdornData->getAdornNumForType(tile, FURNITURE_FLOOR), 3);
}

// ---- the restaurant is built on the map ----

struct RestaurantTest : ClientTest {
    RestaurantTest() {
        useGameFiles();
        Language.load();
        ConfigData->init();
        CTAdornCenter->create = [this](const AdornRecord& record, int type) {
            built.emplace_back(type, record.id);
            return make<Thing>(type, TilePoint{record.m, record.n});
        };
        watch(QvEvent::MapEnterFinish);
        player.guide = 10000;
        player.ct_level = 2;
        CTTileData->Tile_M = CTTileData->Tile_N = 6;
        // A stove, a floor tile, and something that no table knows.
        CTAdornData->OnMap_Adorn_Data = {{1, {.id = 1, .config_id = stove, .m = 2, .n = 2}},
                                         {2, {.id = 2, .config_id = tile, .m = 1, .n = 1}},
                                         {3, {.id = 3, .config_id = 999}}};
        CTAdornData->addAdornToBag(stove, 1, 1);
        scene = MyApp->enterScene("MainScene");
    }
    ~RestaurantTest() override {
        loop.clear();
        files = Files();
    }
    bool isLoading() { return loop.scene()->descendant("Image_loadingbg"); }
    bool showsTile(TilePoint cell) {
        const auto& map = dynamic_cast<TileMap&>(*CTTileData->TileMapUI);
        return map.layer("floorLayer")->spriteAt(cell.m, cell.n)->isVisible();
    }

    static constexpr int stove = 1010401, tile = 1010101;
    using Built = std::vector<std::pair<int, int>>;
    Built built;  // type and id
    RoleDataModule::PlayerInfo& player = RoleData->player_info;
    Ref<View> scene;
};

TEST_F(RestaurantTest, StandsBehindALoadingScreen) {
    step();
    EXPECT_TRUE(isLoading());
    loop.dispatcher.fingerDown(0, {600, 400});
    loop.dispatcher.fingerMoved(0, {500, 400});
    step();
    loop.dispatcher.fingerUp(0);
    EXPECT_EQ(scene->descendant("mapTileImage")->parent()->position().x, 0) << "nothing below can be touched";

    MyApp->is_background = true;
    pass(5);
    EXPECT_TRUE(events.empty());
    MyApp->is_background = false;
    pass(3);
    EXPECT_FALSE(isLoading());
    EXPECT_EQ(events, std::vector<std::string>{"Map.MapEnterFinish"});
    EXPECT_EQ(built, (Built{{FURNITURE_FLOOR, 2}, {FURNITURE_STOVE, 1}})) << "the floor comes first";
    EXPECT_THAT(log.lines, testing::Contains("1 of 3 decorations could not be built"));
    EXPECT_EQ(CTAdornData->getAdornNumForType(stove, FURNITURE_STOVE), 0) << "what is placed is not stored as well";
}

TEST_F(RestaurantTest, GrowsWhenItIsToldToWhileItIsBuilt) {
    pass(0.5);
    CTTileData->Tile_M = CTTileData->Tile_N = 7;
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
    EXPECT_EQ(dialogs.size(), 1u);
    pass(5);
    EXPECT_EQ(events.size(), 1u);
    EXPECT_TRUE(showsTile({7, 7}) && !showsTile({8, 7}) && !showsTile({0, 1}));
    EXPECT_EQ(CTTileData->cell({7, 7})->index, 0);
    EXPECT_EQ(CTWallData->WallMapData.size(), 28u);
    EXPECT_EQ(CTTileData->Prop_info.size(), 1u) << "the old stove has gone";

    // A friend's room is smaller.
    CTTileData->Tile_M = CTTileData->Tile_N = 6;
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
    pass(3);
    EXPECT_FALSE(showsTile({7, 7}));
    EXPECT_EQ(events.size(), 2u);
}

TEST_F(RestaurantTest, AReloadFillsTheBarAndRenewsTheSign) {
    pass(3);
    const auto reload = [&] {
        QvEventCenter->DispichEvent(QvEvent::InitFurniture);
        double percent = 0;
        for (int frame = 0; frame < 500 && isLoading(); ++frame, pass(0.02))
            percent = dynamic_cast<LoadingBar&>(*loop.scene()->descendant("LoadingBar_1")).percent();
        EXPECT_EQ(percent, 100);
    };
    Node& sign = *CTTileData->TileMapUI->descendant("Text_exp_M");
    FriendData->Own_MapAdorn.emplace();
    reload();
    EXPECT_FALSE(sign.isShown()) << "a friend's room";

    FriendData->Own_MapAdorn.reset();
    player.ct_level = 3;
    reload();
    EXPECT_TRUE(sign.isShown());
    EXPECT_EQ(dynamic_cast<Label&>(sign).text(), "4");
}

TEST_F(RestaurantTest, IsPannedUnderTheControlsOfTheMainScreen) {
    pass(3);
    Node& ground = *scene->descendant("mapTileImage")->parent();
    const Vec2 before = ground.position();
    for (const Vec2 from : {Vec2{600, 400}, Vec2{400, 300}}) {
        loop.dispatcher.fingerDown(0, from);
        loop.dispatcher.fingerMoved(0, from + Vec2{70, 0});
        step();
        loop.dispatcher.fingerUp(0);
    }
    EXPECT_EQ(ground.position(), (before + Vec2{100, 0}));
}

// ---- what the server tells about it ----

TEST_F(RestaurantTest, ARisingLevelCanBringALargerRoom) {
    const auto room = std::make_shared<wire::SGetMainSceneInfo>();
    room->set_width(8);
    room->set_height(8);
    server.answers["CGetMainSceneInfo"] = room;
    logIn();
    pass(3);
    int celebrated = 0;
    Listening news;
    news.on(QvEvent::ResLevelUp, [&](int level) { celebrated = level; });
    const auto rise = [&](int level, int size) {
        room->set_level(level);
        room->set_width(size + 2);
        room->set_height(size + 2);
        wire::SSceneChangeLevel msg;
        msg.set_level(level);
        msg.set_width(size + 2);
        msg.set_height(size + 2);
        receive(msg);
        pass(3);
        return celebrated == level;
    };
    EXPECT_FALSE(rise(3, 6));
    EXPECT_EQ(events.size(), 1u);
    // A piece that was put down from the warehouse and not saved is in the warehouse again.
    TileMapListener->setTouchListener(true);
    TileMapListener->resumeEventListener();
    CTAdornData->AddLocalData(*[] {
        const auto fetched = make<Thing>(FURNITURE_STOVE, TilePoint{4, 4});
        fetched->prop_id = stove;
        fetched->only_id = 9;
        return fetched;
    }());
    EXPECT_TRUE(rise(4, 7));
    EXPECT_THAT(CTAdornData->getBagsId(stove, 1), testing::Contains(9));
    loop.scene()->child("ResLevelUpLayer")->removeFromParent();
    const auto held = make<Thing>(FURNITURE_STOVE, TilePoint{1, 1});
    held->setPosition(CTTileData->TileMapPointChangeForTouch({4, 4}));
    CTTileData->TileMapUI->addChild(held);
    player.guide = 10000;
    held->addCircleNode();
    TileMapListener->setTouchListenerOnMain(true);
    const Vec2 grip = CTTileData->CircleNode->worldPosition();
    loop.dispatcher.fingerDown(0, grip);
    loop.dispatcher.fingerMoved(0, grip + Vec2{40, 0});
    loop.dispatcher.fingerUp(0);
    TileMapListener->setTouchListenerOnMain(false);
    EXPECT_EQ(held->moves.size(), 1u) << "fingers still reach the decorations";
    EXPECT_EQ(events.size(), 2u);
    EXPECT_TRUE(showsTile({7, 7}));

    // On a visit, the friend's room stays as it is.
    FriendData->Own_MapAdorn.emplace();
    FriendData->Own_Tile_M = FriendData->Own_Tile_N = 7;
    CTTileData->Tile_M = CTTileData->Tile_N = 9;
    EXPECT_TRUE(rise(5, 8));
    EXPECT_EQ(CTTileData->Tile_M, 9);
    EXPECT_EQ(FriendData->Own_Tile_M, 8);
    EXPECT_EQ(events.size(), 2u);
}

TEST_F(RestaurantTest, GuestsPayAndLeave) {
    logIn();
    auto& center = *GuestData;
    for (int id = 1; id <= 45; ++id) center.BuysMenuData[id] = {.id = id};
    center.GukeTalkData[50];
    const auto tell = [&](int id, int state, int ret = wire::SUCCESS) {
        wire::SUpdateCustomer msg;
        auto& reply = *msg.add_customer_datas();
        reply.set_id(id);
        reply.set_state(state);
        reply.set_ret(ret);
        if (state == 1) reply.set_add_gold(100 + id);
        receive(msg);
    };
    tell(60, 1, wire::NOT_FIND_NPC_ID);
    tell(1, 1);
    EXPECT_TRUE(dialogs.empty());
    EXPECT_EQ(center.BuysMenuCellData.size(), 1u) << "it has closed while he paid";
    player.business = true;
    for (int id = 2; id <= 45; ++id) tell(id, 1, id % 2 ? wire::SUCCESS : wire::NPC_STATE_ERROR);
    tell(46, 1);
    EXPECT_EQ(player.sale_food_num, 46);
    ASSERT_EQ(center.BuysMenuCellData.size(), 40u);
    EXPECT_EQ(center.BuysMenuCellData.front().add_gold, 145);
    EXPECT_EQ(center.BuysMenuCellData.back().id, 6);

    tell(50, 2, wire::NOT_FIND_NPC_ID);
    EXPECT_TRUE(center.GukeTalkData.empty());
    EXPECT_TRUE(dialogs.empty());
    tell(51, 1, wire::NOT_FIND_NPC_ID);
    tell(52, 2, wire::NOT_OWNED);
    EXPECT_EQ(dialogs.size(), 2u);
}

}  // namespace
