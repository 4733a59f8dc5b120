#include "app/CTAdorn/AdornNode.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/RoleData.h"
#include "app/MapTile/TileMapListener.h"
#include "app/NotThereYet.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "engine/files/Settings.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {
constexpr std::int64_t tipZ = 5;  // over the pictures, under every mark of a fault
}

AdornNode::AdornNode(const AdornRecord& record, int furniture_type)
    : type_id(furniture_type),
      prop_id(record.config_id),
      only_id(record.id),
      level(record.level),
      state(record.state),
      fix(record.direction),
      Origin_Point{record.m, record.n},
      Move_Point{record.m, record.n} {}

// ---- what it gives ----

void AdornNode::UpdataGirdNature(bool on) {
    if (on == givesNature()) return;
    const int values = on ? level : fs_level;
    fs_level = on ? level : 0;
    const auto* row = decorations::levelRow(ConfigData->st_res_furniture_level.find(prop_id), values);
    if (!row) return;
    const TilePoint size = covered();
    for (const auto& gift : decorations::attributesOf(*row)) {
        if (!gift.radiates()) continue;
        const Nature kind = gift.kind == decorations::ENVIRONMENT ? Nature::environment : Nature::comfort;
        decorations::eachReachedCell({Origin_Point.m, Origin_Point.n, size.m, size.n}, gift.range,
                                     {1, 1, CTTileData->Tile_M, CTTileData->Tile_N}, [&](int m, int n) {
                                         CTTileData->addNature({m, n}, kind, on ? gift.value : -gift.value);
                                     });
    }
}

void AdornNode::renewNature() {
    if (!givesNature() || fs_level == level) return;
    UpdataGirdNature(false);
    UpdataGirdNature(true);
}

// ---- selection ----

void AdornNode::selectOnTap(Widget& target) {
    target.setTouchEnabled(true);
    target.setSwallow(false);
    target.onTap([this] {
        if (TileMapListener->Touch_Key) addCircleNode();
    });
}

void AdornNode::openRing() {
    // Without a ring nothing could end the selection.
    if (!CTTileData->CircleNode) return notThereYet("the ring round a decoration");
    TileMapListener->addNodeTouch(*this);
}

void AdornNode::leaveMap() {
    if (CTTileData->CircleNode) CTTileData->CircleNode->Clean();
    removeFromParent();
}

// ---- its next level ----

bool AdornNode::canBeRaised() const {
    if (only_id <= 0) return false;
    const auto next = decorations::upgrade(ConfigData->st_res_furniture_level.find(prop_id), level, 1);
    return next && next->restaurantLevel <= RoleData->player_info.ct_level;
}

void AdornNode::setUpLevelTip(bool shown, Vec2 place) {
    shown = shown && settings.getTruth("UpLevelKey", true) && !FriendData->Own_MapAdorn;
    if (!UpLevel_TipUI) {
        if (!shown) return;
        const LayoutMap tip = QVutil->createCellNode("MainUI/Node_leveltip");
        onTap(tip["Image_1"], [this] { addCircleNode(); });
        UpLevel_TipUI = tip.root;
        addChild(UpLevel_TipUI, tipZ);
    }
    UpLevel_TipUI->setPosition(place);
    UpLevel_TipUI->setVisible(shown);
}
