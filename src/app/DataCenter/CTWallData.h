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
    int index = 0;                       // 1 = has a wallpaper, or is the door's place
    int prop_index = 0;                  // 1 = something hangs here, or it is the door's place
    std::optional<int> door_index;       // only at the door's place: 1 = the door is there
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
    // Builds bare walls around the room, as large as it is now.
    void initWall();
    void CleanWallData();
    // Takes everything off the walls.
    void CleanAllMapWall();
    TilePoint setDoorPosForMe() const;
    // The first cell inside the door. Guests judge the whole room by the environment of this cell.
    TilePoint entryCell() const { return setDoorPosForMe() - TilePoint{1, 0}; }
    void SetDownWallLook(bool shown);
    // A fault on the front walls, a door that is tried out and a visit may change whether these walls show.
    // keepFrontWalls() notes the player's own choice before that, and restoreFrontWalls() returns to it, as the main
    // screen has no switch.
    void keepFrontWalls();
    void showFrontWalls();  // so that what hangs there can be seen
    void restoreFrontWalls();
    void toggleFrontWalls();  // the player's own choice from now on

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
