#include "app/DataCenter/AdornNode.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

AdornNode::AdornNode(const AdornRecord& record, int furniture_type)
    : type_id(furniture_type),
      prop_id(record.config_id),
      only_id(record.id),
      level(record.level),
      fix(record.direction),
      Origin_Point{record.m, record.n},
      Move_Point{record.m, record.n} {}

bool AdornNode::isBrush() const { return coversGround() && CTAdornData->Brush_ON_OFF; }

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

void AdornNode::leaveMap() {
    CTTileData->closeRing();
    removeFromParent();
}

// ---- its next level ----

bool AdornNode::canBeRaised() const {
    if (only_id <= 0) return false;
    const auto next = decorations::upgrade(ConfigData->st_res_furniture_level.find(prop_id), level, 1);
    return next && next->restaurantLevel <= RoleData->player_info.ct_level;
}
