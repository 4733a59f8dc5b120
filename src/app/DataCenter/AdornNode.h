#pragma once

#include <optional>
#include <vector>

#include "app/DataCenter/TilePoint.h"
#include "engine/scene/Node.h"
#include "rules/Ids.h"

// A decoration as the server keeps it.
struct AdornRecord {
    int id = 0;  // 0 = not bought yet
    int config_id = 0;
    int level = 1;
    int m = 0, n = 0;
    int direction = 1;   // 1 to 4: 0, 90, 180, 270 degrees; on a wall, the side of the room
    int state = PLACED;  // or STORED, once the player has taken it off the map
};

// Where a finger on the map drags a decoration. What lies or stands on the floor moves by `cell` from where the drag
// began. What is on a wall moves to `cell`, which is empty while the finger is off the walls: then the piece stays
// where it is.
struct AdornMove {
    std::optional<TilePoint> cell;
    engine::Vec2 place;  // of the finger, on the map
};

// Any decoration on the map. Its subclasses register themselves with the grid or the walls in their constructors.
class AdornNode : public engine::Node {
public:
    AdornNode() = default;
    AdornNode(const AdornRecord& record, int furniture_type);

    int type_id = 0;  // a Furniture_Type
    int prop_id = 0;  // its row of st_res_furniture
    int only_id = 0;  // the server's id; 0 = not bought yet
    int level = 1;
    int fix = 1;  // direction; on a wall, the side of the room
    TilePoint Origin_Point;
    bool outMapState = false;                 // marked red, as it can't stay where it stands
    engine::Ref<engine::Node> UpLevel_TipUI;  // the arrow that says it can be upgraded, once it has been shown

    // ---- dragging; the door never moves ----
    virtual void MoveTouchEvent(const AdornMove&) {}
    virtual void EndTouchEvent() {}
    // These two show and hide the marks on the piece's cells: green, or red where it can't stay. The marks can't be
    // hidden while the piece is red.
    virtual void showJudgeLayer() = 0;
    virtual void hideJudgeLayer() = 0;
    // Selects the piece, and opens the ring of buttons around it.
    virtual void addCircleNode() = 0;
    // Moves a floor tile, or a piece on the walls, to this cell. `settle` also puts it down there.
    virtual void MoveOnMapPos(TilePoint, bool /*settle*/) {}
    // Returns whether the piece can be upgraded, and updates the arrow that says so. Call when the restaurant has
    // reached a new level, or the player has bought the piece.
    virtual bool CheckAdornUpLevel() { return false; }
    // Adapts the piece to its level: its pictures, and what it gives to its surroundings.
    virtual void initImagePath() {}
    // For a red piece: if its cells are free by now (and have a floor, for furniture), takes them and returns true.
    virtual bool CheckOnBrushIndex() { return false; }
    // Takes the piece off the map and out of its lists, and tells CTAdornData.
    virtual void removeProp() {}

    // ---- for the ring around it ----
    // The middle of the piece, relative to its position.
    virtual engine::Vec2 middle() const { return {}; }
    // How many cells the piece covers along m and along n.
    virtual TilePoint covered() const { return {1, 1}; }
    // Returns the area from the piece's first cell to its last. While the player drags the piece, the area moves with
    // it.
    engine::Rect ground() const {
        return {double(Move_Point.m), double(Move_Point.n), covered().m - 1.0, covered().n - 1.0};
    }
    virtual bool canTurn() const { return false; }
    // Turns the piece to the next direction in which it fits into the room, even if it is red there.
    virtual void changeMyFix() {}
    // Whether the piece is a floor tile or wallpaper. These lie below everything else, and layEverywhere() covers all
    // bare cells with them.
    virtual bool coversGround() const { return false; }
    virtual void layEverywhere() {}
    // Whether the piece, if it is dragged now, leaves a copy on each bare cell.
    bool isBrush() const;
    // The parts of a piece on the floor: its pictures, the marks on its cells, and the sign that nobody can reach it.
    virtual engine::Node* art() const { return nullptr; }
    virtual engine::Node* marks() const { return nullptr; }
    virtual engine::Node* errorTip() const { return nullptr; }

protected:
    static constexpr double liftHigh = 20, liftTime = 0.1;  // for lifting a piece that can't stay where it is

    // Adds the environment and comfort that the piece gives to the cells in its reach or, if not `on`, takes exactly
    // that away again. A repeated call does nothing.
    void UpdataGirdNature(bool on);
    bool givesNature() const { return fs_level != 0; }
    // Call after the level of the piece has changed.
    void renewNature();

    // Whether the player owns the piece, and his restaurant's level allows its next level.
    bool canBeRaised() const;
    // Takes the piece off the map, and closes the ring around it.
    void leaveMap();

    // While a finger drags the piece: whether it could stay where it is now.
    enum class Drag { none, free, taken } OutLayer_Key = Drag::none;
    TilePoint Move_Point;  // where the drag has brought it

private:
    int fs_level = 0;  // the level whose values its surroundings have now; 0 = none
};

// What stands on the floor: tables, the checkout, stoves, ornaments.
class StandingAdorn : public AdornNode {
public:
    using AdornNode::AdornNode;

    TilePoint Prop_Size{1, 1};  // cells along m and along n, as it is turned now
    std::int64_t Z_Order = 0;
    std::vector<TilePoint> Nature_Tab;  // its cells where people sit or stand: they show environment and comfort

    // Turns the piece red if one of its cells has lost its floor.
    virtual void CheckOnFloorIndex() {}
    // The free cells from which people can reach the piece.
    virtual std::vector<TilePoint> getWrapToAbs() const { return {}; }
    // Shows or hides the sign that nobody can reach the piece.
    virtual void setErrorTip(bool shown) = 0;
};
