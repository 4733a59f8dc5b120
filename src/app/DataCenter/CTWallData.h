#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "app/DataCenter/AdornNode.h"
#include "app/Shared.h"
#include "engine/ui/Image.h"

// A place on a wall: one cell wide, and as high as the wall.
struct WallCellData {
    engine::Weak<engine::Image> wallUI;  // the bare wall
    int index = 0;                       // 1 = has a wallpaper, or is the door's
    int prop_index = 0;                  // 1 = something hangs here, or is the door's
    std::optional<int> door_index;       // only where the door stands: 1 = it is there
    double x = 0, y = 0;                 // of the wall's picture, on the map
    int fix = 0;                         // the side: 1 upper left, 2 upper right, 3 lower left, 4 lower right
    std::int64_t z = 0;
};

// The four walls of the restaurant, and what hangs on them.
class CTWallDataModule {
public:
    static constexpr engine::Size WallSize{46, 195};

    std::map<TilePoint, WallCellData> WallMapData;
    std::vector<engine::Ref<AdornNode>> Wall_info;       // wallpapers
    std::vector<engine::Ref<AdornNode>> Wall_Prop_info;  // what hangs on the walls, and the door
    TilePoint Door_Point;
    bool Down_Wall_See = false;  // the two front walls show, with what is on them

    WallCellData* cell(TilePoint cell);
    bool isFront(TilePoint cell) const;
    // Around the room as large as it is now, with nothing on the walls.
    void initWall();
    void CleanWallData();
    // Takes everything off the walls.
    void CleanAllMapWall();
    TilePoint setDoorPosForMe() const;
    // The first cell inside the door: guests judge the whole room by its environment.
    TilePoint entryCell() const { return setDoorPosForMe() - TilePoint{1, 0}; }
    void SetDownWallLook(bool shown);
    // What is wrong there, a door that is tried out and a visit may change whether the front walls show. Afterwards
    // they are as the player has left them: the main screen has no switch.
    void keepFrontWalls();
    void showFrontWalls();  // so that what hangs there can be seen
    void restoreFrontWalls();
    void toggleFrontWalls();  // as he wants them from now on

    AdornNode* getWallNode(TilePoint cell) const;
    void removeWallNodeData(AdornNode& wallpaper);
    void removeWallPropData(AdornNode& ornament);
    // Papers every bare piece of the walls. `selected` comes first if it has no place yet.
    void OneForAllWall(int prop_id, AdornNode* selected);

private:
    void build(int side, TilePoint cell);
    void initDoorData();

    engine::Ref<engine::Image> lintel;  // the wall above the door
    std::optional<bool> keptWalls;
};
inline Shared<CTWallDataModule> CTWallData;
