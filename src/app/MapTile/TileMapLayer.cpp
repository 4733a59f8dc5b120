#include "app/MapTile/TileMapLayer.h"

#include <algorithm>

#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DoorExchange.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/public/CTButtonTalk.h"
#include "app/public/CTGuideManage.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/RestaurantTexts.h"
#include "engine/Log.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr double stepTime = 0.2;
constexpr double grassBelow = 100;
constexpr double signReach = 42;                         // half the width of the sign, on the map
constexpr double buttonColumn = 91;                      // the width of the column of buttons, on the screen
constexpr double overTheSign = 828;                      // screen height beyond which the buttons end above the sign
constexpr std::int64_t signZ = 9999999;                  // over the decorations, under the front walls
constexpr std::int64_t neighboursZ = -9999, shadeZ = 2;  // behind the walls; on the floor tiles

// The part of the map's first view that the main screen's right column of buttons covers, in map units from the middle
// of the view. Empty, at the screen's edge, if the column ends above the sign.
struct Span {
    double left, right;
};
Span buttonsInFirstView() {
    constexpr double zoom = MainMapListenerModule::largest;
    const Size screen = Loop::current()->screenSize();
    const double wide = screen.height > overTheSign ? 0 : columnsInwards(screen) + buttonColumn;
    return {(screen.width / 2 - wide) / zoom, screen.width / 2 / zoom};
}

// Returns the place of the sign in front of the house, for when the buttons cover its place beside the house. If the
// room is so large that they cover this place too, the sign stands farther along the front.
Vec2 onGrass(Vec2 wallEnd, double buttonsFrom) {
    const Size tile = CTTileData->TileSize;
    const Vec2 usual = wallEnd + Vec2{40, -210};
    const double along = std::max(0.0, usual.x + signReach - buttonsFrom);
    return usual - Vec2{along, along * tile.height / tile.width};
}

}  // namespace

// A step of building the map. Steps with `firstOnly` are left out when the map is rebuilt, as the ground stays as it
// is.
struct TileMapLayer::Step {
    void (TileMapLayer::*run)();
    bool firstOnly = false;
};
const TileMapLayer::Step TileMapLayer::steps[] = {
    {&TileMapLayer::initWallandFloor, true}, {&TileMapLayer::addScenery, true},
    {&TileMapLayer::setTileLayerPos, true},  {&TileMapLayer::clearRoom},
    {&TileMapLayer::setWallandFloor},        {&TileMapLayer::addFloors},
    {&TileMapLayer::addFurniture},
};

TileMapLayer::TileMapLayer(Vec2 origin) : origin(origin), TileMapUI(TileMap::load("TileMaps/TileMap.tmx")) {
    if (!TileMapUI) return;
    addChild(TileMapUI);
    CTTileData->TileMapUI = Ref<Node>(TileMapUI);
    CTTileData->MapSize = {TileMapUI->columns, TileMapUI->rows};
    CTTileData->TileSize = TileMapUI->tileSize;
    TileMapListener->initOnTileLayer(*this);
    QvEventCenter->DispichEvent(QvEvent::MapCreated);
    TileMapListener->pauseEventListener();  // until the player arranges his restaurant

    listenTo(*this, QvEvent::InitFurniture, [this] { initMyCTProp(); });
    listenTo(*this, QvEvent::AddPreviewNode, [this] { addPreviewProp(); });
    listenTo(*this, QvEvent::makeWayForEditing, [this](bool begins) {
        if (UpLevel_Tip) UpLevel_Tip["Image_di"].setVisible(!begins);
        if (!begins) CTWallData->restoreFrontWalls();
    });
    listenTo(*this, QvEvent::centreMapOn, [this](TilePoint cell) {
        if (!CTAdornData->isArranging) return MainMapListener->setMapPosForTile(cell);
        const Size screen = Loop::current()->screenSize();  // there are controls on all sides of its middle
        MainMapListener->panBy(Vec2{screen.width / 2, screen.height / 2} -
                               TileMapUI->toWorld(CTTileData->TileMapPointChangeForTouch(cell)));
    });
    TileMapUI->addChild(CTTileData->CircleNode = CTAdornCenter->ring(), TileMap_Zorde::Circle);
    whenShown([this] { initMyCTProp(); });
    whenLeft([this] {
        Loop::current()->scheduler.cancel(std::exchange(timer, Scheduler::none));
        if (loading) std::exchange(loading, nullptr)->removeFromParent();
        builtSize = {};
        TileMapListener->CleanTouchNode();
    });
}

// ---- one step after another ----

std::size_t TileMapLayer::firstReloadStep() {
    return static_cast<std::size_t>(std::ranges::count(steps, true, &Step::firstOnly));
}

void TileMapLayer::initMyCTProp() {
    CTTileData->closeRing();
    if (CTTileData->CirclePerson) CTTileData->CirclePerson->Clean();
    CTAdornData->Brush_ON_OFF = false;
    if (!loading) loading = ScreenLayer::open<LoadingLayer>();
    if (timer) {
        reloadOwed = true;
        return Alert->show(Language->tilemap.loading_map);
    }
    QVutil->clearCache();
    firstStep = step = streetNode ? firstReloadStep() : 0;
    timer = every(stepTime, [this] {
        if (!MyApp->is_background) nextStep();
    });
}

void TileMapLayer::nextStep() {
    // If a reload is due, begins it now instead of going on: the walls may be those of another room by now, so nothing
    // more must be hung on them.
    if (reloadOwed && (step == std::size(steps) || !steps[step].firstOnly)) {
        reloadOwed = false;
        step = firstReloadStep();
    }
    if (step == std::size(steps)) {
        // The room is only shown once all its pictures are there, however busy the device is.
        constexpr double glance = 0.002;
        if (graphics().textures.receive(glance)) finish();
        return;
    }
    const auto run = steps[step++].run;
    (this->*run)();
    loading->setPercentLayer(100.0 * double(step - firstStep) / double(std::size(steps) - firstStep), stepTime);
}

void TileMapLayer::finish() {
    Loop::current()->scheduler.cancel(std::exchange(timer, Scheduler::none));
    std::exchange(loading, nullptr)->removeFromParent();
    if (!FriendData->isVisiting()) {
        const auto& player = RoleData->player_info;
        const bool learns = player.ct_level >= 2 && player.guide >= CTGuideManageModule::UpLevel_Guide &&
                            player.guide < CTGuideManageModule::TwoLevel_Guide;
        if (!learns) {
            if (player.guide >= CTGuideManageModule::OpenCT_Guide) QvEventCenter->DispichEvent(QvEvent::OpenBusiness);
            CTButtonTalk->CheckUpdataAdornForMap();
        }
    }
    QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
    QvEventCenter->DispichEvent(QvEvent::MapEnterFinish);
}

// ---- the steps ----

void TileMapLayer::initWallandFloor() {
    CTTileData->forgetCells();
    const TileMap::Layer* floor = TileMapUI->layer("floorLayer");
    for (int m = 0; m < TileMapUI->columns; ++m) {
        for (int n = 0; n < TileMapUI->rows; ++n) {
            CTTileData->buildCell({m, n});
            if (Image* tile = floor ? floor->spriteAt(m, n) : nullptr)
                tile->setVisible(CTTileData->checkOnTileMap({m, n}));
        }
    }
    CTWallData->initWall();
    builtSize = {CTTileData->Tile_M, CTTileData->Tile_N};
}

void TileMapLayer::addScenery() {
    streetNode = QVutil->createSceneNode("MainUI/bg/Node_street");
    TileMapUI->addChild(streetNode.root, TileMap_Zorde::Street);
    treeNode = QVutil->createSceneNode("MainUI/bg/Node_grass");
    TileMapUI->addChild(treeNode.root, TileMap_Zorde::Tree);
    neighbours = QVutil->createSceneNode("MainUI/bg/Node_neighbours");
    TileMapUI->addChild(neighbours.root, neighboursZ);
    TileMapUI->addChild(wallShade, shadeZ);
    Top_Sp = make<Image>("UI/decoration/wall/walldown/wallTop.png");
    TileMapUI->addChild(Top_Sp, signZ);
    UpLevel_Tip = QVutil->createCellNode("MainUI/Node_extension");
    TileMapUI->addChild(UpLevel_Tip.root, signZ);
}

void TileMapLayer::setTileLayerPos() {
    const Size tile = CTTileData->TileSize;
    const Vec2 corner =
        CTTileData->TileMapPointChangeForTouch({CTTileData->Tile_M, CTTileData->Tile_N}) - Vec2{0, tile.height / 2};
    streetNode.root->setPosition(corner);
    treeNode.root->setPosition(corner - Vec2{0, grassBelow});
    neighbours["Node_left"].setPosition(corner + Vec2{-tile.width, tile.height} * (CTTileData->Tile_M / 2.0));
    neighbours["Node_right"].setPosition(corner + Vec2{tile.width, tile.height} * (CTTileData->Tile_N / 2.0));
    shadeWalls();
    const Vec2 back{TileMapUI->columns * tile.width / 2, (TileMapUI->rows - 1.5) * tile.height + 193};
    Top_Sp->setPosition(back);
    setPosition(origin -
                Vec2{TileMapUI->columns * tile.width / 2, (TileMapUI->rows - CTTileData->Tile_N) * tile.height});
}

void TileMapLayer::shadeWalls() {
    wallShade->removeAllChildren();
    const auto shade = [this](TilePoint cell, double side) {
        const auto image = make<Image>("TileMaps/wallshade.png");
        image->setPosition(CTTileData->TileMapPointChangeForTouch(cell));
        image->setScale(side, 1);
        wallShade->addChild(image);
    };
    for (int m = 1; m <= CTTileData->Tile_M; ++m) shade({m, 1}, 1);
    for (int n = 1; n <= CTTileData->Tile_N; ++n) shade({1, n}, -1);
}

void TileMapLayer::placeSign() {
    const int level = RoleData->player_info.ct_level;
    const bool grows = level < Max_CT_Level && !FriendData->isVisiting();
    UpLevel_Tip.root->setVisible(grows);
    if (!grows) return;
    UpLevel_Tip.text("Text_exp_M").setText(std::to_string(level + 1));

    const Size tile = CTTileData->TileSize;
    const Vec2 wallEnd{CTTileData->Tile_M / 2.0 * tile.width, -CTTileData->Tile_N / 2.0 * tile.height};  // its top
    const Vec2 besideWall = wallEnd + Vec2{tile.width, -110};
    const Span buttons = buttonsInFirstView();
    const bool isCovered = besideWall.x + signReach > buttons.left && besideWall.x - signReach < buttons.right;
    UpLevel_Tip.root->setZ(isCovered ? std::int64_t{TileMap_Zorde::Tree} : signZ);
    UpLevel_Tip.root->setPosition(Top_Sp->position() + (isCovered ? onGrass(wallEnd, buttons.left) : besideWall));
}

void TileMapLayer::clearRoom() {
    CTTileData->CleanNatureForGird();
    CTTileData->CleanAllMapProp();
    CTWallData->CleanAllMapWall();
}

void TileMapLayer::setWallandFloor() {
    if (builtSize != TilePoint{CTTileData->Tile_M, CTTileData->Tile_N}) {
        initWallandFloor();
        setTileLayerPos();
    }
    placeSign();
}

// Adds the floor tiles before all furniture, which checks that there are tiles under it.
void TileMapLayer::addFloors() {
    missing = 0;
    for (const auto& [id, record] : CTAdornData->OnMap_Adorn_Data) {
        const auto* row = ConfigData->st_res_furniture.find(record.config_id);
        if (row && row->furniture_type == FURNITURE_FLOOR) add(record, FURNITURE_FLOOR);
    }
}

void TileMapLayer::addFurniture() {
    const bool visiting = FriendData->isVisiting();
    for (const auto& [id, record] : CTAdornData->OnMap_Adorn_Data) {
        const auto* row = ConfigData->st_res_furniture.find(record.config_id);
        if (!row) {
            ++missing;
            continue;
        }
        if (record.level < row->start_level) {
            QVutil->send_log(formatted("装饰等级小于初始等级! id: {} prop_id: {} level: {} start_level: {} {}", id,
                                       record.config_id, record.level, row->start_level,
                                       visiting ? "在好友家  " : "不在好友家"));
        }
        if (!visiting) CTAdornData->removeBagProp(record.config_id, id);
        if (row->furniture_type != FURNITURE_FLOOR) add(record, row->furniture_type);
    }
    if (missing) log("{} of {} decorations could not be built", missing, CTAdornData->OnMap_Adorn_Data.size());
    CTWallData->SetDownWallLook(CTWallData->Down_Wall_See);
    CTTileData->RefreshAllZorder();
}

void TileMapLayer::add(const AdornRecord& record, int furniture_type) {
    const auto node = CTAdornCenter->build(record, furniture_type);
    if (node) {
        TileMapUI->addChild(node);
    } else {
        ++missing;
    }
}

// ---- what the shop shows on the map ----

// Puts the piece on the free place nearest to the usual one, as the player may have furnished the room himself. Places
// with which the restaurant can't open are only taken if there is no other.
void TileMapLayer::findPlace(AdornNode& node) {
    const TilePoint usual = node.Origin_Point;
    std::vector<TilePoint> cells;
    for (int m = 1; m <= CTTileData->Tile_M; ++m)
        for (int n = 1; n <= CTTileData->Tile_N; ++n) cells.push_back({m, n});
    std::ranges::stable_sort(cells, {}, [usual](TilePoint cell) { return A_star->distance(usual, cell); });
    const auto fits = [&node](TilePoint cell) {
        node.MoveTouchEvent({cell - node.Origin_Point, {}});
        node.EndTouchEvent();
        return !node.outMapState && node.Origin_Point == cell;
    };
    std::optional<TilePoint> free;
    for (const TilePoint cell : cells) {
        if (!fits(cell)) continue;
        if (CTAdornData->GetAdornCheckData()) return;
        if (!free) free = cell;
    }
    fits(free.value_or(usual));
}

void TileMapLayer::addPreviewProp() {
    const auto& wanted = FurnitureData->savePre;
    AdornRecord record{.id = wanted.id, .config_id = wanted.config_id, .level = wanted.level, .m = 1, .n = 1};
    const bool isTaught = RoleData->player_info.guide == CTGuideManage->Preview_Guide;
    if (isTaught) record.m = 4, record.n = 7, record.direction = 2;
    if (wanted.type == FURNITURE_WALLPAPER || wanted.type == FURNITURE_WALL_ORNAMENT) record.m = 0, record.n = 1;
    if (wanted.type == FURNITURE_DOOR) makeWayForDoor();
    const auto node = CTAdornCenter->build(record, wanted.type);
    if (!node) return;
    TileMapUI->addChild(node);
    if (isTaught) findPlace(*node);
    CTTileData->RefreshAllZorder();
    CTTileData->retestPieces();  // the new piece may be the floor that others lack
    CTAdornData->AddLocalData(*node);
    if (wanted.type == FURNITURE_DOOR) {
        QvEventCenter->DispichEvent(QvEvent::centreMapOn, node->Origin_Point);
    } else {
        MainMapListener->UpdataPosMap();
    }
    node->addCircleNode();
    QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
}
