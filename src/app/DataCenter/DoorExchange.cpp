#include "app/DataCenter/DoorExchange.h"

#include <algorithm>

#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"

namespace {

bool isDoor(int config_id) {
    const auto* row = ConfigData->st_res_furniture.find(config_id);
    return row && row->furniture_type == FURNITURE_DOOR;
}

}  // namespace

void makeWayForDoor() {
    CTWallData->showFrontWalls();  // hidden with its wall, a door could be neither seen nor taken back
    for (const auto& ornament : std::vector(CTWallData->Wall_Prop_info)) {
        if (ornament->type_id == FURNITURE_DOOR) CTAdornData->takeOffMap(*ornament);
    }
}

void bringBackDoor() {
    CTWallData->restoreFrontWalls();
    if (std::ranges::count(CTWallData->Wall_Prop_info, FURNITURE_DOOR, &AdornNode::type_id)) return;
    auto& placed = CTAdornData->OnMap_Adorn_Data;
    const auto saved = std::ranges::find_if(placed, [](const auto& entry) { return isDoor(entry.second.config_id); });
    if (saved == placed.end() || !CTAdornData->removeBagProp(saved->second.config_id, saved->first)) return;
    const auto door = CTAdornCenter->build(saved->second, FURNITURE_DOOR);
    CTTileData->TileMapUI->addChild(door);
    CTAdornData->AddLocalData(*door);
}
