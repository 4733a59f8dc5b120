#include "app/DataCenter/CTAdornData.h"

#include <algorithm>

#include "adorn.pb.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/public/Alert.h"

void CTAdornDataModule::SetAdornData(const wire::AdornData& data) {
    if (data.state() != 1) {
        OnMap_Adorn_Data.erase(data.id());
        return addAdornToBag(data.config_id(), data.level(), data.id());
    }
    OnMap_Adorn_Data[data.id()] = {.id = data.id(),
                                   .config_id = data.config_id(),
                                   .level = data.level(),
                                   .m = data.m(),
                                   .n = data.n(),
                                   .direction = data.has_direction() ? data.direction() : 1,
                                   .state = 1};
    const auto bought = std::find_if(Local_New_Adorn.begin(), Local_New_Adorn.end(), [&](const auto& node) {
        return node->prop_id == data.config_id() && node->Origin_Point == TilePoint{data.m(), data.n()};
    });
    if (bought == Local_New_Adorn.end() || !data.has_m() || !data.has_n()) return;
    AdornNode& node = **bought;
    node.only_id = data.id();
    node.state = 1;
    node.level = data.level();
    node.CheckAdornUpLevel();
    Local_New_Adorn.erase(bought);
}

void CTAdornDataModule::addAdornToBag(int config_id, int level, int id) {
    auto& copies = OnBag_Adorn_Data[config_id][level];
    if (std::find(copies.begin(), copies.end(), id) == copies.end()) copies.push_back(id);
}

void CTAdornDataModule::removeBagProp(int config_id, int id) {
    const auto item = OnBag_Adorn_Data.find(config_id);
    if (item == OnBag_Adorn_Data.end()) return;
    for (auto& [level, copies] : item->second) std::erase(copies, id);
}

void CTAdornDataModule::forgetPlaced() {
    OnMap_Adorn_Data.clear();
    Local_New_Adorn.clear();
    CleanLocalData();
}

int CTAdornDataModule::getAdornNumForType(int config_id, int furniture_type) const {
    const auto countIn = [&](const auto& nodes) {
        return std::count_if(nodes.begin(), nodes.end(), [&](const auto& node) { return node->prop_id == config_id; });
    };
    std::ptrdiff_t count = 0;
    if (furniture_type == FURNITURE_FLOOR) {
        count = countIn(CTTileData->floor_info);
    } else if (furniture_type == FURNITURE_WALLPAPER) {
        count = countIn(CTWallData->Wall_info);
    } else if (furniture_type == FURNITURE_WALL_ORNAMENT) {
        count = countIn(CTWallData->Wall_Prop_info);
    } else if (furniture_type != FURNITURE_DOOR) {
        for (const auto& item : CTTileData->Prop_info) count += item->node->prop_id == config_id;
    }
    if (const auto item = OnBag_Adorn_Data.find(config_id); item != OnBag_Adorn_Data.end()) {
        for (const auto& [level, copies] : item->second) count += std::ssize(copies);
    }
    return static_cast<int>(count);
}

std::optional<AdornRecord> CTAdornDataModule::takeCopy(int furniture_type, int config_id) {
    if (const auto item = OnBag_Adorn_Data.find(config_id); item != OnBag_Adorn_Data.end()) {
        for (auto level = item->second.rbegin(); level != item->second.rend(); ++level) {
            if (level->second.empty()) continue;
            const int id = level->second.front();
            level->second.erase(level->second.begin());
            Local_remove_Adorn.erase(id);
            return AdornRecord{.id = id, .config_id = config_id, .level = level->first, .state = 2};
        }
    }
    const auto* row = ConfigData->st_res_furniture.find(config_id);
    if (!row) return std::nullopt;
    if (row->max_num <= getAdornNumForType(config_id, furniture_type)) {
        Alert->show(Language->adorn.maxn_nums_adorn + std::to_string(row->max_num));
        return std::nullopt;
    }
    if (!FurnitureData->addShopCarData(furniture_type, config_id)) return std::nullopt;
    return AdornRecord{.config_id = config_id, .level = static_cast<int>(row->start_level), .state = 2};
}

void CTAdornDataModule::AddLocalData(AdornNode& node) {
    if (!node.only_id) return Local_Add_Adorn.push_back(&node);
    Local_move_Adorn.insert_or_assign(node.only_id, &node);
    Local_remove_Adorn.erase(node.only_id);
}

void CTAdornDataModule::CleanLocalData() {
    Local_Add_Adorn.clear();
    Local_remove_Adorn.clear();
    Local_move_Adorn.clear();
}
