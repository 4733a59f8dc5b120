#include "app/DataCenter/CTAdornData.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <utility>

#include "adorn.pb.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DoorExchange.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/texts/FurnitureTexts.h"
#include "rules/Ids.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {

// Visits all decorations on the map that are kept together with this kind: for a door, also what hangs on the walls.
template <class Visit>
void eachOnMap(int furniture_type, Visit&& visit) {
    const auto all = [&](const auto& nodes) {
        for (const auto& node : nodes) visit(*node);
    };
    switch (furniture_type) {
        case FURNITURE_FLOOR:
            return all(CTTileData->floor_info);
        case FURNITURE_WALLPAPER:
            return all(CTWallData->Wall_info);
        case FURNITURE_WALL_ORNAMENT:
        case FURNITURE_DOOR:
            return all(CTWallData->Wall_Prop_info);
        default:
            for (const auto& item : CTTileData->Prop_info) visit(*item->node);
    }
}

}  // namespace

// ---- as the server knows them ----

std::map<int, AdornRecord>& CTAdornDataModule::ownPlaced() {
    auto& aside = FriendData->Own_MapAdorn;
    return aside ? *aside : OnMap_Adorn_Data;
}

void CTAdornDataModule::SetAdornData(const wire::AdornData& data) {
    if (data.state() != PLACED) return store(data.config_id(), data.level(), data.id());
    ownPlaced()[data.id()] = {.id = data.id(),
                              .config_id = data.config_id(),
                              .level = data.level(),
                              .m = data.m(),
                              .n = data.n(),
                              .direction = data.has_direction() ? data.direction() : 1,
                              .state = PLACED};
    const auto bought = std::find_if(Local_New_Adorn.begin(), Local_New_Adorn.end(), [&](const auto& node) {
        return node->prop_id == data.config_id() && node->Origin_Point == TilePoint{data.m(), data.n()};
    });
    if (bought == Local_New_Adorn.end() || !data.has_m() || !data.has_n()) return;
    AdornNode& node = **bought;
    node.only_id = data.id();
    node.level = data.level();
    node.CheckAdornUpLevel();
    Local_New_Adorn.erase(bought);
}

void CTAdornDataModule::store(int config_id, int level, int id) {
    ownPlaced().erase(id);
    addAdornToBag(config_id, level, id);
}

void CTAdornDataModule::raiseStored(const wire::AdornData& data) {
    if (removeBagProp(data.config_id(), data.id())) addAdornToBag(data.config_id(), data.level(), data.id());
}

void CTAdornDataModule::raisePlaced(const wire::AdornData& data) {
    const auto record = ownPlaced().find(data.id());
    if (record != ownPlaced().end()) record->second.level = data.level();
    const auto* row = ConfigData->st_res_furniture.find(data.config_id());
    if (!row) return;
    eachOnMap(row->furniture_type, [&](AdornNode& node) {
        if (node.only_id != data.id()) return;
        node.level = data.level();
        node.initImagePath();
    });
}

void CTAdornDataModule::forgetPlaced() {
    ownPlaced().clear();
    dropChanges();
}

// ---- the warehouse ----

void CTAdornDataModule::addAdornToBag(int config_id, int level, int id) {
    auto& copies = OnBag_Adorn_Data[config_id][level];
    if (std::find(copies.begin(), copies.end(), id) == copies.end()) copies.push_back(id);
}

bool CTAdornDataModule::removeBagProp(int config_id, int id) {
    const auto item = OnBag_Adorn_Data.find(config_id);
    if (item == OnBag_Adorn_Data.end()) return false;
    std::size_t removed = 0;
    for (auto& [level, copies] : item->second) removed += std::erase(copies, id);
    std::erase_if(item->second, [](const auto& level) { return level.second.empty(); });
    return removed > 0;
}

std::map<int, CTAdornDataModule::Copies> CTAdornDataModule::getSortAdornData(int furniture_type) const {
    std::map<int, Copies> stored;
    for (const auto& [config_id, copies] : OnBag_Adorn_Data) {
        const auto* row = ConfigData->st_res_furniture.find(config_id);
        if (row && row->furniture_type == furniture_type && !copies.empty()) stored.emplace(config_id, copies);
    }
    return stored;
}

std::vector<int> CTAdornDataModule::getBagsId(int config_id, int level, std::optional<int> count) const {
    const auto item = OnBag_Adorn_Data.find(config_id);
    if (item == OnBag_Adorn_Data.end() || !item->second.contains(level)) return {};
    auto ids = item->second.at(level);
    if (count && *count < std::ssize(ids)) ids.resize(std::max(*count, 0));
    return ids;
}

void CTAdornDataModule::sellAdornData(const std::vector<int>& ids) {
    for (const int id : ids) {
        ownPlaced().erase(id);
        Local_remove_Adorn.erase(id);
        for (const auto& [config_id, copies] : OnBag_Adorn_Data) removeBagProp(config_id, id);
    }
}

std::optional<int> CTAdornDataModule::getRemoveBagId(int config_id, int level) {
    auto& copies = OnBag_Adorn_Data[config_id];
    const auto found = copies.find(level);
    if (found == copies.end()) return std::nullopt;
    const int id = found->second.front();
    removeBagProp(config_id, id);
    Local_remove_Adorn.erase(id);
    return id;
}

std::optional<CTAdornDataModule::Copy> CTAdornDataModule::getBagAdornData(int config_id) {
    const auto& copies = OnBag_Adorn_Data[config_id];
    if (copies.empty()) return std::nullopt;
    const int best = copies.rbegin()->first;
    return Copy{*getRemoveBagId(config_id, best), best};
}

int CTAdornDataModule::getAdornNumForType(int config_id, int furniture_type) const {
    std::ptrdiff_t count = 0;
    if (furniture_type != FURNITURE_DOOR)
        eachOnMap(furniture_type, [&](const AdornNode& node) { count += node.prop_id == config_id; });
    if (const auto item = OnBag_Adorn_Data.find(config_id); item != OnBag_Adorn_Data.end()) {
        for (const auto& [level, copies] : item->second) count += std::ssize(copies);
    }
    return static_cast<int>(count);
}

std::optional<AdornRecord> CTAdornDataModule::takeCopy(int furniture_type, int config_id, const LimitText& limitText) {
    if (const auto copy = getBagAdornData(config_id))
        return AdornRecord{.id = copy->id, .config_id = config_id, .level = copy->level};
    const auto* row = ConfigData->st_res_furniture.find(config_id);
    if (!row) return std::nullopt;
    if (!decorations::mayOwn(*row, getAdornNumForType(config_id, furniture_type) + 1)) {
        QvEventCenter->DispichEvent(
            QvEvent::ShowAlert,
            limitText ? limitText(*row) : Language->adorn.maxn_nums_adorn + std::to_string(row->max_num));
        return std::nullopt;
    }
    if (!FurnitureData->addShopCarData(config_id)) return std::nullopt;
    return AdornRecord{.config_id = config_id, .level = static_cast<int>(row->start_level)};
}

void CTAdornDataModule::takeOffMap(AdornNode& node) {
    if (!node.only_id) FurnitureData->removeShopCarData(node.prop_id);
    node.removeProp();
}

// ---- what is being arranged ----

void CTAdornDataModule::AddLocalData(AdornNode& node) {
    if (node.only_id) {
        Local_move_Adorn.insert_or_assign(node.only_id, &node);
        Local_remove_Adorn.erase(node.only_id);
    } else if (std::find(Local_Add_Adorn.begin(), Local_Add_Adorn.end(), &node) == Local_Add_Adorn.end()) {
        Local_Add_Adorn.push_back(&node);  // once, however often it is turned
    }
}

void CTAdornDataModule::RemoveLocalData(AdornNode& node) {
    const Ref<AdornNode> alive(&node);
    std::erase(Local_Add_Adorn, alive);
    std::erase(Local_New_Adorn, alive);
    if (!node.only_id) return;
    Local_move_Adorn.erase(node.only_id);
    Local_remove_Adorn[node.only_id] = {
        .id = node.only_id, .config_id = node.prop_id, .level = node.level, .state = STORED};
    addAdornToBag(node.prop_id, node.level, node.only_id);
}

void CTAdornDataModule::CleanLocalData() {
    Local_Add_Adorn.clear();
    Local_remove_Adorn.clear();
    Local_move_Adorn.clear();
}

bool CTAdornDataModule::isChanged() const {
    return !Local_move_Adorn.empty() || !Local_remove_Adorn.empty() || !FurnitureData->isShopCarEmpty();
}

int CTAdornDataModule::getShopAdornNums(int config_id) const {
    return static_cast<int>(std::count_if(Local_Add_Adorn.begin(), Local_Add_Adorn.end(),
                                          [&](const auto& node) { return node->prop_id == config_id; }));
}

int CTAdornDataModule::getUnplacedNums(int config_id) const {
    return std::max(0, FurnitureData->getShopCarNumber(config_id) - getShopAdornNums(config_id));
}

void CTAdornDataModule::removeShopAdorn(int config_id, int count) {
    const auto previews = Local_Add_Adorn;
    for (auto node = previews.rbegin(); node != previews.rend() && count > 0; ++node) {
        if ((*node)->prop_id != config_id) continue;
        takeOffMap(**node);
        if ((*node)->type_id == FURNITURE_DOOR) bringBackDoor();
        --count;
    }
    CTTileData->retestPieces();  // it may have been the floor of other pieces
}

// ---- whether the restaurant can open like this ----

namespace {

using OnAdorn_Data = CTAdornDataModule::OnAdorn_Data;
using Fault = CTAdornDataModule::Fault;

// Collects the furniture. Leaves out red pieces, as a friend's restaurant runs without them. The first piece in
// Prop_info comes last here, but the largest stove comes first.
OnAdorn_Data gather() {
    OnAdorn_Data found;
    std::map<int, std::vector<std::shared_ptr<PropInfoItem>>*> kinds{
        {FURNITURE_TABLE, &found.tables}, {FURNITURE_STOVE, &found.stoves}, {FURNITURE_CHECKOUT, &found.checkouts}};
    for (const auto& placed : CTTileData->Prop_info) {
        const StandingAdorn& node = *placed->node;
        const auto kind = kinds.find(node.type_id);
        if (kind == kinds.end() || node.outMapState) continue;
        const auto item = std::make_shared<PropInfoItem>(*placed);
        const auto* row = ConfigData->st_res_furniture.find(node.prop_id);
        item->size_type = row ? row->table_num : 0;
        item->wrap_pos = node.getWrapToAbs();
        std::ranges::stable_sort(item->wrap_pos, {},
                                 [](TilePoint cell) { return A_star->distance(CTWallData->entryCell(), cell); });
        kind->second->insert(kind->second->begin(), item);
    }
    std::ranges::stable_sort(found.stoves, std::greater(), &PropInfoItem::size_type);
    eachOnMap(FURNITURE_DOOR, [&](AdornNode& node) {
        if (!found.door && node.type_id == FURNITURE_DOOR) found.door = &node;
    });
    return found;
}

bool isReached(TilePoint cell) { return A_star->findPath(CTWallData->entryCell(), cell) != nullptr; }

// If nobody can get from the door to the item, returns the reachable cell nearest to it, else nothing.
std::optional<TilePoint> whereBlocked(const PropInfoItem& item) {
    if (std::ranges::any_of(item.wrap_pos, isReached)) return std::nullopt;
    return A_star->endOfWay(CTWallData->entryCell(), item.wrap_pos.front());
}

std::optional<Fault> faultOf(const OnAdorn_Data& found) {
    const auto& text = Language->adorn;
    for (const auto& placed : CTTileData->Prop_info) {
        if (placed->node->outMapState) return Fault{text.adorn_place_fail, placed->node->Origin_Point};
    }
    if (!found.door) return Fault{text.not_go_to_door};
    if (found.tables.empty()) return Fault{text.least_one_chairs};
    if (found.stoves.empty()) return Fault{text.least_one_kitchens};
    if (found.checkouts.size() != 1) return Fault{text.only_one_cashier};

    const auto* entry = CTTileData->cell(CTWallData->entryCell());
    if (!entry || entry->index) return Fault{text.not_road_door, CTWallData->entryCell()};

    for (const auto* kind : {&found.tables, &found.stoves, &found.checkouts}) {
        for (const auto& item : *kind) {
            if (item->wrap_pos.empty()) return Fault{text.not_road_chairs, item->top_point, item->node};
        }
    }
    if (const auto place = whereBlocked(*found.checkouts.front())) return Fault{text.not_road_door_cashier, place};
    for (const auto& stove : found.stoves) {
        if (const auto place = whereBlocked(*stove)) return Fault{text.not_road_door_kitchen, place, stove->node};
    }
    for (const auto& table : found.tables) {
        if (const auto place = whereBlocked(*table)) return Fault{text.not_road_door_chair, place, table->node};
    }
    return std::nullopt;
}

void tell(const Fault& fault) {
    QvEventCenter->DispichEvent(QvEvent::ShowAlert, fault.text);
    if (fault.cutOff) fault.cutOff->setErrorTip(true);
}

}  // namespace

CTAdornDataModule::OnAdorn_Data CTAdornDataModule::GetAdornCheckData() const {
    A_star->cleanLocalCache();
    OnAdorn_Data found = gather();
    found.fault = faultOf(found);
    return found;
}

void CTAdornDataModule::tellFault(const OnAdorn_Data& found) {
    if (found.fault) tell(*found.fault);
}

int CTAdornDataModule::getStoveNums() const {
    return static_cast<int>(std::ranges::count_if(OnMap_Adorn_Data, [](const auto& entry) {
        const auto* row = ConfigData->st_res_furniture.find(entry.second.config_id);
        return row && row->furniture_type == FURNITURE_STOVE;
    }));
}

// ---- saving or dropping the changes ----

namespace {

// Finds a red piece on the walls or among the floor tiles. GetAdornCheckData() checks what stands on the floor.
std::optional<Fault> redCover() {
    for (const int kind : {FURNITURE_WALL_ORNAMENT, FURNITURE_WALLPAPER, FURNITURE_FLOOR}) {
        const AdornNode* red = nullptr;
        eachOnMap(kind, [&](const AdornNode& node) {
            if (node.outMapState) red = &node;
        });
        if (red) return Fault{Language->adorn.adorn_place_fail, red->Origin_Point};
    }
    return std::nullopt;
}

void bringIntoSight(TilePoint place) {
    if (CTWallData->isFront(place) && !CTWallData->Down_Wall_See) {
        CTWallData->showFrontWalls();
        QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);
    }
    QvEventCenter->DispichEvent(QvEvent::centreMapOn, place);
}

AdornRecord recordOf(const AdornNode& node) {
    return {.id = node.only_id,
            .config_id = node.prop_id,
            .level = node.level,
            .m = node.Origin_Point.m,
            .n = node.Origin_Point.n,
            .direction = node.fix};
}

}  // namespace

std::optional<CTAdornDataModule::Changes> CTAdornDataModule::SavePreviewData() {
    const auto refuse = [this](const Fault& fault) {
        Local_New_Adorn.clear();
        tell(fault);
        if (fault.cell) bringIntoSight(*fault.cell);
        return std::nullopt;
    };
    CTTileData->retestPieces();
    if (const auto red = redCover()) return refuse(*red);
    if (const auto found = GetAdornCheckData(); !found) return refuse(*found.fault);
    A_star->LocalCacheToOfficial();

    Changes changes;
    for (const auto& [id, node] : Local_move_Adorn) changes.placements.push_back(recordOf(*node));
    for (const auto& [id, record] : Local_remove_Adorn) changes.placements.push_back(record);
    for (const auto& node : Local_Add_Adorn) changes.purchases[node->type_id].push_back(recordOf(*node));
    if (!isChanged()) {
        QvEventCenter->DispichEvent(QvEvent::ShowMessage, Language->adorn.save_succeed);
        letRoomGrow();
        return std::nullopt;
    }
    if (const auto fault = faultOfPurchase(changes)) return refuse(*fault);
    Local_New_Adorn = Local_Add_Adorn;
    return changes;
}

std::optional<Fault> CTAdornDataModule::faultOfPurchase(const Changes& changes) const {
    std::vector<int> wanted;
    for (const auto& [furniture_type, records] : changes.purchases) {
        for (const AdornRecord& record : records) wanted.push_back(record.config_id);
    }
    for (const auto& entry : FurnitureData->getSortShopCarData()) wanted.push_back(entry.goods.furniture->furniture_id);
    for (const int config_id : wanted) {
        const auto* row = ConfigData->st_res_furniture.find(config_id);
        if (!row) return Fault{Language->adorn.unknown_adron};
        if (!decorations::mayOwn(*row, getAdornNumForType(config_id, row->furniture_type) + getUnplacedNums(config_id)))
            return Fault{row->furniture_name + Language->adorn.maxn_nums + std::to_string(row->max_num)};
    }
    return std::nullopt;
}

void CTAdornDataModule::CancelPreviewData() {
    dropChanges();
    // The larger room comes with new records, from which the map is built.
    if (roomWaits) return letRoomGrow();
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
}

void CTAdornDataModule::letRoomGrow() {
    if (std::exchange(roomWaits, false)) QvEventCenter->DispichEvent(QvEvent::RoomMayGrow);
}

void CTAdornDataModule::dropChanges() {
    // Moved pieces go into the warehouse. Those that stood on the map leave it again when the map is rebuilt.
    for (const auto& [id, node] : Local_move_Adorn) addAdornToBag(node->prop_id, node->level, id);
    for (const auto& node : Local_Add_Adorn) FurnitureData->removeShopCarData(node->prop_id);
    Local_New_Adorn.clear();
    CleanLocalData();
    QvEventCenter->DispichEvent(QvEvent::editingDropped);
}
