#include <functional>

#include "../Screens.h"
#include "../Stage.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/Furniture/ItemNuberLayer.h"
#include "app/Furniture/SellLayer.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/MyApp.h"
#include "app/Ways.h"
#include "app/events/RestaurantEvents.h"
#include "engine/scene/Loop.h"
#include "rules/Ids.h"
#include "shop.pb.h"

namespace {

constexpr int tableFor2 = 1010202, tableFor4 = 1010203, gardenTable = 1020203, plant = 1010703, tree = 1020704;

void stock() {
    std::vector<wire::ShopGoodsData> offer;
    for (const auto& row : ConfigData->st_shop.find(Adorn_Type)) {
        offer.emplace_back().set_goods_id(row.goods_id);
        offer.back().set_index(row.goods_id);
    }
    ShopData->addShopData(Adorn_Type, offer);
    int id = 1000;
    for (const int config_id : {tableFor2, gardenTable, gardenTable, gardenTable})
        CTAdornData->addAdornToBag(config_id, 1, ++id);
    CTAdornData->addAdornToBag(tableFor2, 6, ++id);
    for (const int config_id : {tableFor2, plant, plant, plant, gardenTable, tree})
        FurnitureData->addShopCarData(config_id);
}

// Opens something once the restaurant has been built.
Screens::Open atHome(std::function<void()> open) {
    return [open] {
        stock();
        listenTo(*MyApp->enterScene("MainScene"), QvEvent::MapEnterFinish, open);
    };
}

void select(int config_id) {
    for (const auto& item : CTTileData->Prop_info) {
        if (item->node->prop_id == config_id) return item->node->addCircleNode();
    }
}

void collide(bool inHand) {
    Ways::arranging();
    select(tableFor4);
    auto& table = *TileMapListener->selection();
    table.MoveTouchEvent({TilePoint{-1, 3}, {}});
    if (inHand) return CTTileData->CircleNode->setVisible(false);
    table.EndTouchEvent();
    CTTileData->closeRing();
}

const Screens arranging{
    {"CTDressUpLayer", atHome([] {
         Ways::arranging();
         select(tableFor2);
     })},
    {"CTDressUpLayer/floor", atHome([] {
         RoleData->player_info.gold = 900;
         Ways::arranging();
         CTTileData->getFloorNode({9, 11})->addCircleNode();
     })},
    // A table that is being dragged, one cell from its place.
    {"MainScene/moving", atHome([] {
         Ways::arranging();
         select(tableFor2);
         CTTileData->CircleNode->after(0.4, [] {
             auto& fingers = engine::Loop::current()->dispatcher;
             const engine::Vec2 grip = CTTileData->CircleNode->worldPosition();
             fingers.fingerDown(0, grip);
             const engine::Vec2 cell = engine::Vec2{12, 6} * MainMapListener->getMapScale();
             for (const double share : {0.5, 1.0}) fingers.fingerMoved(0, grip + cell * share);
         });
     })},
    // A large table on top of others: while it is dragged, and after it was let go of.
    {"MainScene/collision", atHome([] { collide(true); })},
    {"MainScene/red", atHome([] { collide(false); })},
    {"CTChangeCircle", atHome([] { select(tableFor2); })},
    {"UpgradeLayer", atHome([] {
         select(tableFor2);
         CTChangeCircle::current()->TouchForUpLevel();
     })},
    {"Tip/attribute", atHome([] {
         select(tableFor2);
         CTChangeCircle::current()->TouchForUpLevel();
         holdTipped();
     })},
    {"FurnitureLayer", atHome([] { Ways::furnitureShop(); })},
    {"FurnitureLayer/goods", atHome([] { Ways::furnitureShop(1010402); })},
    {"FurnitureLayer/warehouse", atHome([] { Ways::furnitureShop(tableFor2, FurnitureLayer::cangku); })},
    {"FurnitureLayer/empty", atHome([] { Ways::furnitureShop(1010801, FurnitureLayer::cangku); })},
    {"FurnitureLayer/cart", atHome([] { Ways::furnitureShop(0, FurnitureLayer::gouwuche); })},
    {"SellLayer", atHome([] {
         Ways::furnitureShop(gardenTable, FurnitureLayer::cangku);
         ScreenLayer::open<SellLayer>(*ConfigData->st_res_furniture.find(gardenTable), 1, 3);
     })},
    {"ItemNuberLayer", atHome([] {
         Ways::furnitureShop(0, FurnitureLayer::gouwuche);
         ScreenLayer::open<ItemNuberLayer>(plant);
     })},
};

}  // namespace
