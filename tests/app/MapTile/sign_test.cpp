// The sign that tells when the room will grow, in the first view of the main screen.
#include "Played.h"
#include "app/DataCenter/CTTileData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/RestaurantEvents.h"

namespace {

engine::Rect onScreen(const engine::Node& node) {
    const engine::Rect box = node.boundingBox();
    const engine::Vec2 from = node.parent()->toWorld({box.x, box.y});
    const engine::Vec2 to = node.parent()->toWorld({box.x + box.width, box.y + box.height});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

struct ExtensionSign : Played, testing::WithParamInterface<Country> {
    ExtensionSign() : Played({.edition = GetParam()}) {}
};

TEST_P(ExtensionSign, StandsClearOfTheButtons) {
    for (int size = 7; size <= 9; ++size) {
        CTTileData->Tile_M = CTTileData->Tile_N = size;
        QvEventCenter->DispichEvent(QvEvent::InitFurniture);
        pass(1.5);
        const engine::Rect sign = onScreen(*CTTileData->TileMapUI->descendant("Text_exp_M")->parent()->parent());
        for (const char* button : {"Button_gonggao_Jp/Button_rank", "Button_set", "FileNode_currency/Image_pink",
                                   "Button_chat", "Button_mission", "Button_call"}) {
            if (shows(button)) {
                EXPECT_FALSE(sign.intersects(onScreen(find(button)))) << button << " in a room of " << size;
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Editions, ExtensionSign, testing::Values(Country::Korea, Country::Japan));

}  // namespace
