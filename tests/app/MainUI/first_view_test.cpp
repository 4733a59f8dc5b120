// What stands side by side in the first view of the main screen.
#include "Editions.h"
#include "Played.h"
#include "app/DataCenter/CTTileData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/RestaurantEvents.h"
#include "engine/scene/Loop.h"

namespace {

constexpr engine::Size usual{1200, 800}, longPhone{1560, 720};

engine::Rect onScreen(const engine::Node& node) {
    const engine::Rect box = node.boundingBox();
    const engine::Vec2 from = node.parent()->toWorld({box.x, box.y});
    const engine::Vec2 to = node.parent()->toWorld({box.x + box.width, box.y + box.height});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

struct LongPhone : Played {
    LongPhone() : Played({.screen = longPhone}) {}
};

TEST_F(LongPhone, ControlsKeepApart) {
    const auto place = [](const char* group, const char* name) {
        return onScreen(*engine::Loop::current()->scene()->descendant(group)->descendant(name));
    };
    const engine::Rect card = place("Node_top_l", "Image_name"), friends = place("Node_top_r", "Button_friend");
    const engine::Rect first = place("Node_top_l", "Image_gold"), last = place("Node_top_l", "Button_blueadd");
    EXPECT_NEAR(first.x - card.right(), friends.x - last.right(), 20) << "the purse stands in the middle";
    EXPECT_LT(place("Node_bottomleft_friend", "sButton_give").right(), place("Node_bottom_friend", "Button_up").x);
}

// The sign that tells when the room will grow.
struct ExtensionSign : Played, testing::WithParamInterface<std::tuple<Country, engine::Size>> {
    ExtensionSign() : Played({.edition = std::get<0>(GetParam()), .screen = std::get<1>(GetParam())}) {}
};

TEST_P(ExtensionSign, StandsClearOfTheButtons) {
    for (int size = 6; size <= 20; size += 2) {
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

INSTANTIATE_TEST_SUITE_P(Editions, ExtensionSign,
                         testing::Combine(testing::ValuesIn(eachEdition()), testing::Values(usual, longPhone)));

}  // namespace
