#include "app/DataCenter/CTTileData.h"

#include <algorithm>
#include <map>

#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/FillAll.h"
#include "app/Define.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int rankSpacing = 40;  // leaves room for people who walk between two decorations
constexpr int tableForOne = 1010201, tableForTwo = 1010202;

// Returns how many pieces stand one behind the other, from the back up to this one. Red pieces may overlap, and so
// stand in front of each other in a circle. Then the recursion ends at the first piece that it meets again.
using Ranks = std::map<const PropInfoItem*, int>;
int rankOf(const PropInfoItem& item, const std::vector<std::shared_ptr<PropInfoItem>>& all, Ranks& ranks) {
    const auto [known, isNew] = ranks.emplace(&item, 0);
    if (!isNew) return known->second;
    int rank = 1;
    for (const auto& other : all) {
        if (other->node->outMapState == item.node->outMapState && item.standsBefore(*other))
            rank = std::max(rank, rankOf(*other, all, ranks) + 1);
    }
    return ranks[&item] = rank;
}

const char* textOf(Nature kind) { return kind == Nature::environment ? "HJ" : "SS"; }

}  // namespace

bool PropInfoItem::standsBefore(const PropInfoItem& other) const {
    return (top_point.m > other.down_point.m && down_point.n >= other.top_point.n) ||
           (top_point.n > other.down_point.n && down_point.m >= other.top_point.m);
}

// ---- the grid ----

TileCellData* CTTileDataModule::cell(TilePoint cell) {
    if (cell.m < 0 || cell.n < 0 || cell.m >= MapSize.width || cell.n >= MapSize.height) return nullptr;
    const auto index = static_cast<std::size_t>(cell.m * MapSize.height + cell.n);
    return index < TileMapData.size() ? &TileMapData[index] : nullptr;
}

void CTTileDataModule::buildCell(TilePoint place) {
    TileMapData.resize(static_cast<std::size_t>(MapSize.width * MapSize.height));
    TileCellData* data = cell(place);
    if (!data) return;
    *data = {};
    const Vec2 middle = TileMapPointChangeForTouch(place);
    data->x = middle.x - TileSize.width / 2;
    data->y = middle.y - TileSize.height / 2;
    data->index = data->floor_index = checkOnTileMap(place) ? 0 : 1;
}

void CTTileDataModule::forgetCells() {
    for (const auto& cell : TileMapData) {
        for (const auto& mark : {cell.Nature_Gird, cell.Fs_Gird}) {
            if (mark) mark->removeFromParent();
        }
    }
    TileMapData.clear();
}

Vec2 CTTileDataModule::TileMapPointChangeForTouch(TilePoint cell) const {
    const double halfWide = TileSize.width / 2, halfHigh = TileSize.height / 2;
    return {(MapSize.width + cell.m - cell.n) * halfWide,
            MapSize.height * TileSize.height - (cell.m + cell.n + 1) * halfHigh};
}

// ---- what stands on the floor ----

namespace {
std::shared_ptr<PropInfoItem> itemOf(StandingAdorn& node) {
    return std::make_shared<PropInfoItem>(
        PropInfoItem{&node, node.Origin_Point, node.Origin_Point + node.Prop_Size - TilePoint{1, 1}});
}
auto isOf(const StandingAdorn& node) {
    return [&node](const std::shared_ptr<PropInfoItem>& item) { return item->node == &node; };
}
}  // namespace

void CTTileDataModule::AddPropNode(StandingAdorn& node) { Prop_info.insert(Prop_info.begin(), itemOf(node)); }

void CTTileDataModule::removePropData(StandingAdorn& node) {
    const auto found = std::find_if(Prop_info.begin(), Prop_info.end(), isOf(node));
    if (found != Prop_info.end()) Prop_info.erase(found);
    RefreshAllZorder();
}

void CTTileDataModule::RefreshAllZorder(StandingAdorn* moved) {
    if (moved) {
        const auto found = std::find_if(Prop_info.begin(), Prop_info.end(), isOf(*moved));
        if (found != Prop_info.end()) *found = itemOf(*moved);
    }
    // A piece that was dropped where it can't stay has moved too, without a call of this function.
    for (const auto& item : Prop_info) {
        item->top_point = item->node->Origin_Point;
        item->down_point = item->top_point + item->node->Prop_Size - TilePoint{1, 1};
    }
    Ranks ranks;
    for (const auto& item : Prop_info) rankOf(*item, Prop_info, ranks);
    std::stable_sort(Prop_info.begin(), Prop_info.end(), [&](const auto& a, const auto& b) {
        if (a->node->outMapState != b->node->outMapState) return b->node->outMapState;  // red ones over all others
        return ranks[a.get()] < ranks[b.get()];
    });
    std::int64_t z = 0;
    for (const auto& item : Prop_info) {
        item->node->Z_Order = z += rankSpacing;
        item->node->setZ(z);
        item->node->setErrorTip(false);
    }
    RefreshCellZorder();  // people go on walking while the room is arranged
}

void CTTileDataModule::RefreshCellZorder() {
    for (int m = 1; m <= Tile_M; ++m) {
        for (int n = 1; n <= Tile_N; ++n) {
            TileCellData* data = cell({m, n});
            if (!data || data->index == 1) continue;
            const PropInfoItem here{nullptr, {m, n}, {m, n}};
            std::int64_t behind = 0;
            for (const auto& item : Prop_info) {
                if (!item->node->outMapState && here.standsBefore(*item))
                    behind = std::max(behind, item->node->Z_Order);
            }
            data->z = m + n + behind;
        }
    }
    // Somebody on whose cell a piece was put down is drawn behind it.
    for (const auto& item : Prop_info) {
        for (int m = item->top_point.m; m <= item->down_point.m; ++m) {
            for (int n = item->top_point.n; n <= item->down_point.n; ++n) {
                TileCellData* data = cell({m, n});
                if (data && data->index == 1 && !item->node->outMapState) data->z = item->node->Z_Order - 1;
            }
        }
    }
}

void CTTileDataModule::CleanAllMapProp() {
    for (const auto& item : Prop_info) item->node->removeFromParent();
    Prop_info.clear();
    CleanAllFloor();
    for (int m = 0; m < MapSize.width; ++m) {
        for (int n = 0; n < MapSize.height; ++n) {
            if (TileCellData* data = cell({m, n})) data->index = checkOnTileMap({m, n}) ? 0 : 1;
        }
    }
}

StandingAdorn* CTTileDataModule::CheckGuide(int index) const {
    const auto first = [&](auto fits) -> StandingAdorn* {
        for (const auto& item : Prop_info) {
            if (item->node->type_id == FURNITURE_TABLE && fits(*item->node)) return item->node.get();
        }
        return nullptr;
    };
    const int wanted = index == 1 ? tableForOne : index == 0 || index == 2 ? tableForTwo : 0;
    StandingAdorn* table =
        first([&](const StandingAdorn& node) { return node.prop_id == wanted && (index == 0 || node.only_id > 0); });
    return table ? table : first([](const StandingAdorn& node) { return node.only_id > 0; });
}

// ---- the floor itself ----

AdornNode* CTTileDataModule::getFloorNode(TilePoint place) {
    const TileCellData* data = cell(place);
    if (!data || data->floor_index == 0) return nullptr;
    const auto found = std::find_if(floor_info.begin(), floor_info.end(),
                                    [&](const auto& tile) { return tile->Origin_Point == place; });
    return found == floor_info.end() ? nullptr : found->get();
}

void CTTileDataModule::removeFloorData(AdornNode& tile) {
    const auto found = std::find(floor_info.begin(), floor_info.end(), &tile);
    if (found != floor_info.end()) floor_info.erase(found);
}

void CTTileDataModule::CleanAllFloor() {
    for (const auto& tile : floor_info) tile->removeFromParent();
    floor_info.clear();
    for (int m = 0; m < MapSize.width; ++m) {
        for (int n = 0; n < MapSize.height; ++n) {
            if (TileCellData* data = cell({m, n})) data->floor_index = checkOnTileMap({m, n}) ? 0 : 1;
        }
    }
}

void CTTileDataModule::OneForAllTitle(int prop_id, AdornNode* selected) {
    std::vector<FillCell> bare;
    for (int m = 1; m <= Tile_M; ++m) {
        for (int n = 1; n <= Tile_N; ++n) {
            if (const TileCellData* data = cell({m, n}); data && data->floor_index == 0) bare.push_back({{m, n}, 1});
        }
    }
    fillAll(bare, FURNITURE_FLOOR, prop_id, selected);
    retestPieces();
}

void CTTileDataModule::closeRing() {
    if (CircleNode) CircleNode->Clean();
    if (CirclePerson) CirclePerson->Clean();
}

void CTTileDataModule::retestPieces() {
    for (const auto& tile : floor_info) tile->CheckOnBrushIndex();
    for (const auto* hanging : {&CTWallData->Wall_info, &CTWallData->Wall_Prop_info}) {
        for (const auto& node : *hanging) node->CheckOnBrushIndex();
    }
    bool settled = false;
    for (const auto& item : Prop_info) {
        item->node->CheckOnFloorIndex();
        settled |= item->node->CheckOnBrushIndex();
    }
    if (settled) RefreshAllZorder();
}

// ---- what the cells offer ----

void CTTileDataModule::addNature(TilePoint place, Nature kind, int value) {
    TileCellData* data = cell(place);
    if (!data) return;
    int& number = kind == Nature::environment ? data->HJ_num : data->SS_num;
    number += value;
    if (!data->Nature_Gird) return;
    if (auto* text = dynamic_cast<Label*>(data->Nature_Gird->child(textOf(kind))))
        text->setText(std::to_string(number));
}

namespace {
// The marks of a piece's reach lie on the floor. The numbers are drawn over all furniture, but behind the front walls.
// While these are hidden, the numbers are raised over the planters in front of the house and the spotlight, too.
constexpr std::int64_t reachZ = 2, numbersZ = TileMap_Zorde::Down_wall - 1, raisedZ = TileMap_Zorde::Tree + 2;

void putOnCell(Node& mark, Vec2 middle, Node& map, std::int64_t z) {
    mark.setPosition(middle);
    map.addChild(&mark, z);
}
}  // namespace

void CTTileDataModule::showNature(TilePoint place, Nature kind, bool shown) {
    const bool isEntry = place == CTWallData->entryCell();  // guests judge it, so it shows without a piece there, too
    shown |= isEntry && kind == Nature::environment && Hj_Look_Key;
    TileCellData* data = cell(place);
    if (!data || !TileMapUI || (!shown && !data->Nature_Gird)) return;
    if (!data->Nature_Gird) {
        const auto mark = CTAdornCenter->natureMark();
        putOnCell(*mark, TileMapPointChangeForTouch(place), *TileMapUI, numbersZ);
        data->Nature_Gird = Ref<Node>(mark);
        addNature(place, Nature::environment, 0);
        addNature(place, Nature::comfort, 0);
    }
    Node& mark = *data->Nature_Gird;
    mark.setZ(CTWallData->Down_Wall_See && !isEntry ? numbersZ : raisedZ);
    mark.child(textOf(kind))->setVisible(shown);
    mark.setVisible(mark.child("HJ")->isVisible() || mark.child("SS")->isVisible());
}

void CTTileDataModule::ShowNatureFor(Nature kind, bool shown) {
    for (const auto& item : Prop_info) {
        for (const TilePoint place : item->node->Nature_Tab) showNature(place, kind, shown);
    }
    raiseNumbers();
}

void CTTileDataModule::raiseNumbers(const AdornNode* selected) {
    for (const auto& item : Prop_info) {
        const bool isRaised = item->node.get() == selected || !CTWallData->Down_Wall_See;
        for (const TilePoint place : item->node->Nature_Tab) {
            const TileCellData* data = cell(place);
            if (data && data->Nature_Gird) data->Nature_Gird->setZ(isRaised ? raisedZ : numbersZ);
        }
    }
    // Hides nothing if the player looks at the environment: then it shows the number, also in a rebuilt room.
    showNature(CTWallData->entryCell(), Nature::environment, false);
}

void CTTileDataModule::showReach(TilePoint place, bool shown) {
    TileCellData* data = cell(place);
    if (!data || !TileMapUI || (!shown && !data->Fs_Gird)) return;
    if (!data->Fs_Gird) {
        const auto mark = CTAdornCenter->reachMark();
        putOnCell(*mark, TileMapPointChangeForTouch(place), *TileMapUI, reachZ);
        data->Fs_Gird = Ref<Node>(mark);
    }
    data->Fs_Gird->setVisible(shown);
}

void CTTileDataModule::CleanNatureForGird(bool keepNumbers) {
    for (int m = 1; m <= Tile_M; ++m) {
        for (int n = 1; n <= Tile_N; ++n) {
            TileCellData* data = cell({m, n});
            if (!data) continue;
            showReach({m, n}, false);
            for (const Nature kind : {Nature::environment, Nature::comfort}) {
                showNature({m, n}, kind, false);
                if (!keepNumbers) addNature({m, n}, kind, kind == Nature::environment ? -data->HJ_num : -data->SS_num);
            }
        }
    }
}
