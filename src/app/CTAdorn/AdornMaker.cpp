#include "app/CTAdorn/AdornMaker.h"

#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTAdorn/CTDoorNode.h"
#include "app/CTAdorn/CTFloorNode.h"
#include "app/CTAdorn/CTPropNode.h"
#include "app/CTAdorn/CTWallNode.h"
#include "app/CTAdorn/CTWallProp.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/FriendData.h"
#include "app/Define.h"
#include "app/public/dialogs/Alert.h"
#include "engine/Log.h"

using namespace engine;

namespace {

// Puts a wall decoration back into the warehouse. The room has changed since it was hung up, and has no place for it
// now.
Ref<AdornNode> offTheWall(const AdornRecord& record) {
    Alert->show(formatted("error Position (m:{},n:{})\nMapSize:(m:{},n:{})", record.m, record.n, CTTileData->Tile_M,
                          CTTileData->Tile_N));
    if (record.id && !FriendData->isVisiting()) CTAdornData->addAdornToBag(record.config_id, record.level, record.id);
    return nullptr;
}

Ref<AdornNode> createAdorn(const AdornRecord& record, int furniture_type) {
    switch (furniture_type) {
        case FURNITURE_FLOOR:
            return make<CTFloorNode>(record, furniture_type);
        case FURNITURE_WALLPAPER:
            if (!CTWallData->cell({record.m, record.n})) return offTheWall(record);
            return make<CTWallNode>(record, furniture_type);
        case FURNITURE_WALL_ORNAMENT:
            if (!CTWallProp::fitsOnWall(record.config_id, {record.m, record.n})) return offTheWall(record);
            return make<CTWallProp>(record, furniture_type);
        case FURNITURE_DOOR:
            if (!CTWallData->cell(CTWallData->Door_Point)) return nullptr;
            return make<CTDoorNode>(record, furniture_type);
        default:
            if (CTPropPath->CreateProp(record.config_id).empty()) return nullptr;
            return make<CTPropNode>(record, furniture_type);
    }
}

}  // namespace

AdornMaker::AdornMaker() { create = createAdorn; }

Ref<AdornRing> AdornMaker::ring() const { return make<CTChangeCircle>(); }
