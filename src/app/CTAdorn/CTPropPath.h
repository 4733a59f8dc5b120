#pragma once

#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "app/DataCenter/TilePoint.h"
#include "app/Shared.h"
#include "engine/ui/Image.h"

// How a piece of furniture looks when it is turned to one direction.
struct AdornFacing {
    std::string layout;  // the template that it is drawn from
    int OverTurn = 1;    // -1 = mirrored
    TilePoint size;      // cells that it covers along m and along n
};

// Finds the pictures of decorations by id and level; 0 = none. If a picture is missing, the basic model's replaces it.
class CTPropPathModule {
public:
    std::array<std::string, 3> doorPath(int config_id = 0, int level = 0) const;  // frame, leaf, step
    std::string floorPath(int config_id, int level = 0) const;
    std::string WallTile(int side, int config_id = 0, int level = 0) const;  // without an id, of the bare wall
    std::string WallProp(int config_id, int level = 0) const;
    std::string CashProp(int direction, int config_id = 0, int level = 0) const;
    std::string SevenProp(int direction, int config_id, int level = 0) const;  // of a floor ornament

    // CookProp() and TableProp() return nothing if a picture is missing: then the template's own pictures stay.
    std::vector<std::string> CookProp(int config_id, int level) const;  // body, front
    // The table, the two parts of a chair in front of it, a chair behind it, and that chair's armrest if it has one.
    std::vector<std::string> TableProp(int config_id, int level) const;

    // How a piece on the floor looks in each direction that it can be turned to, beginning with direction 1.
    std::vector<AdornFacing> CreateProp(int config_id) const;

    // ---- marks on cells: 0 = the piece may stand there, 1 = it may not ----
    std::string JudgeTile(int color) const;
    std::string JudgeWall(int color) const;
    std::string JudgeTileNature(int color) const;

    // ---- pieces of the map ----
    engine::Ref<engine::Image> CreateFloor(int config_id, int level) const;
    engine::Ref<engine::Image> CreateWallTile(int side, int config_id = 0, int level = 0) const;
    engine::Ref<engine::Image> CreateWallProp(int config_id = 0, int level = 0) const;
    engine::Ref<engine::Image> CreateFloorTouch() const;
    engine::Ref<engine::Image> CreateWallJudge() const;
    // CreateTileNature() makes the mark behind a cell's numbers, CreateFsGird() the one on cells that a decoration
    // reaches.
    engine::Ref<engine::Image> CreateTileNature() const;
    engine::Ref<engine::Image> CreateFsGird() const;
    // The mark on furniture that nobody can reach.
    engine::Ref<engine::Image> CreateErrorTip() const;

    // Whether a picture shows anything but shadow at `place`, counted from its lower left corner, 0 to 1.
    bool isDrawnAt(const std::string& picture, engine::Vec2 place);

private:
    // Which pixels of a picture show anything. Kept after the first touch, as a full room has dozens of the same
    // picture.
    struct Shape {
        int width = 0, height = 0;
        std::vector<bool> drawn;
    };
    static Shape shapeOf(const std::string& picture);
    std::unordered_map<std::string, Shape> shapes;
};
inline Shared<CTPropPathModule> CTPropPath;
