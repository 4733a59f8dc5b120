#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/AdornRing.h"
#include "app/Shared.h"

// What decorations give to the cells around them.
enum class Nature { environment, comfort };

struct TileCellData {
    int index = 1;                           // 1 = taken, or outside the room
    int floor_index = 1;                     // 1 = has a floor tile, or lies outside the room
    double x = 0, y = 0;                     // the lower left corner of the tile's picture, on the map
    std::int64_t z = 0;                      // the depth at which people here are drawn
    int HJ_num = 0, SS_num = 0;              // environment and comfort
    engine::Weak<engine::Node> Nature_Gird;  // the mark with these numbers, once it has been shown
    engine::Weak<engine::Node> Fs_Gird;      // the mark for a decoration's reach, once it has been shown
};

// Something that stands on the floor, and the cells it covers.
struct PropInfoItem {
    engine::Ref<StandingAdorn> node;
    TilePoint top_point, down_point;  // the corners at the back and at the front
    int size_type = 0;                // seats of a table, size of a stove; set only by GetAdornCheckData()
    std::vector<TilePoint> wrap_pos;  // free cells from which it can be reached; set only there, too

    // Whether this piece stands in front of the other one, and so covers it where their pictures overlap.
    bool standsBefore(const PropInfoItem& other) const;
};

// The floor of the restaurant: its cells, what stands on them, and who hides whom.
class CTTileDataModule {
public:
    // ---- the grid ----
    engine::Weak<engine::Node> TileMapUI;  // the map: parent of every decoration
    struct {
        int width = 25, height = 25;
    } MapSize;  // in cells
    engine::Size TileSize{80, 40};
    int Tile_M = 12, Tile_N = 12;  // the room, without its walls

    bool checkOnTileMap(TilePoint cell) const {
        return cell.m >= 1 && cell.n >= 1 && cell.m <= Tile_M && cell.n <= Tile_N;
    }
    // Null outside the map, and before the grid is built.
    TileCellData* cell(TilePoint cell);
    // Resets a cell: empty, and inside or outside the room as it is now.
    void buildCell(TilePoint cell);
    void forgetCells();
    // The middle of a cell, on the map.
    engine::Vec2 TileMapPointChangeForTouch(TilePoint cell) const;

    // ---- what stands on the floor ----
    // The pieces on the floor, in drawing order as of the last RefreshAllZorder(). Pieces that have come since then are
    // first.
    std::vector<std::shared_ptr<PropInfoItem>> Prop_info;
    void AddPropNode(StandingAdorn& node);
    void removePropData(StandingAdorn& node);
    // Draws what stands further to the front over what stands behind it. `moved` has changed its place or direction.
    void RefreshAllZorder(StandingAdorn* moved = nullptr);
    // Call after something has come, gone, moved or turned. Pieces that have lost their floor turn red, and red ones
    // whose cells are free by now take them.
    void retestPieces();
    // Updates the depth at which people on each cell are drawn.
    void RefreshCellZorder();
    void CleanAllMapProp();  // the floor too
    // The table that a step of the tutorial points at: 1 = for one guest, 2 = for two, 0 = for two, bought or not.
    StandingAdorn* CheckGuide(int index) const;

    // ---- the floor itself ----
    std::deque<engine::Ref<AdornNode>> floor_info;  // newest first
    AdornNode* getFloorNode(TilePoint cell);
    void removeFloorData(AdornNode& tile);
    void CleanAllFloor();
    // Lays the tile on every bare cell. `selected` comes first if it has no place yet.
    void OneForAllTitle(int prop_id, AdornNode* selected);

    // ---- what the cells offer ----
    bool Hj_Look_Key = false, Ss_Look_Key = false;  // environment and comfort are shown on the floor
    void addNature(TilePoint cell, Nature kind, int value);
    // Shows or hides the environment or the comfort on all cells where people sit or stand. The environment also shows
    // just inside the door.
    void ShowNatureFor(Nature kind, bool shown);
    void showNature(TilePoint cell, Nature kind, bool shown);
    // Puts the cells' numbers for environment and comfort behind the front walls while those show, except the numbers
    // of the selected piece and the one by the door.
    void raiseNumbers(const AdornNode* selected = nullptr);
    void showReach(TilePoint cell, bool shown);
    void CleanNatureForGird(bool keepNumbers = false);

    // ---- rings on the map ----
    engine::Ref<AdornRing> CircleNode;  // around the selected decoration
    engine::Ref<MapRing> CirclePerson;  // around a member of the staff
    void closeRing();                   // whichever is open

private:
    std::vector<TileCellData> TileMapData;  // column by column
};
inline Shared<CTTileDataModule> CTTileData;
