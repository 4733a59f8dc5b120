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
    int direction = 1;   // 1 to 4: 0, 90, 180, 270 degrees; on a wall its side
    int state = PLACED;  // or STORED, for what he has taken off the map
};

// What a finger on the map asks of the decoration it drags. Floor tiles and what stands on the floor move by `cell`;
// what hangs on a wall goes there, and stays where it is while the finger is off the walls.
struct AdornMove {
    std::optional<TilePoint> cell;
    engine::Vec2 place;  // of the finger, on the map
};

// Any decoration on the map. Its classes register themselves with the grid or the walls when they are built.
class AdornNode : public engine::Node {
public:
    AdornNode() = default;
    AdornNode(const AdornRecord& record, int furniture_type);

    int type_id = 0;  // a Furniture_Type
    int prop_id = 0;  // its row of st_res_furniture
    int only_id = 0;  // the server's id; 0 for what is not bought yet
    int level = 1;
    int fix = 1;  // direction, or side of the wall
    TilePoint Origin_Point;
    bool outMapState = false;                 // red: it stands where it can't stay
    engine::Ref<engine::Node> UpLevel_TipUI;  // the arrow that says it can be raised, once it has been shown

    // ---- dragging; the door never moves ----
    virtual void MoveTouchEvent(const AdornMove&) {}
    virtual void EndTouchEvent() {}
    // Green or red marks on its cells.
    virtual void showJudgeLayer() = 0;
    virtual void hideJudgeLayer() = 0;
    // Selects it, and opens the ring around it.
    virtual void addCircleNode() = 0;
    // Floor tiles and wallpaper: to this cell; `settle` = to stay there.
    virtual void MoveOnMapPos(TilePoint, bool /*settle*/) {}
    // The restaurant has reached a level, or the player has bought it: can it be raised?
    virtual bool CheckAdornUpLevel() { return false; }
    // Its level has changed: other pictures, and it gives more to its surroundings.
    virtual void initImagePath() {}
    // Red, and now its cells are free, and those of furniture have a floor: takes them, and says so.
    virtual bool CheckOnBrushIndex() { return false; }
    // Off the map and out of its lists; CTAdornData is told.
    virtual void removeProp() {}

    // ---- for the ring around it ----
    // From its position.
    virtual engine::Vec2 middle() const { return {}; }
    // Cells along m and along n.
    virtual TilePoint covered() const { return {1, 1}; }
    // From its first cell to its last, where it is now, be it in the player's hand.
    engine::Rect ground() const {
        return {double(Move_Point.m), double(Move_Point.n), covered().m - 1.0, covered().n - 1.0};
    }
    virtual bool canTurn() const { return false; }
    // To the next direction in which it fits into the room, be it red there.
    virtual void changeMyFix() {}
    // Floor tiles and wallpaper lie below all else, and can be laid on every bare cell.
    virtual bool coversGround() const { return false; }
    virtual void layEverywhere() {}
    // Dragged now, it leaves a copy on each bare cell.
    bool isBrush() const;
    // Of what is on the floor: its pictures, the marks on its cells, and the sign that nobody can reach it.
    virtual engine::Node* art() const { return nullptr; }
    virtual engine::Node* marks() const { return nullptr; }
    virtual engine::Node* errorTip() const { return nullptr; }

protected:
    static constexpr double liftHigh = 20, liftTime = 0.1;  // of what can't stay where it is

    // Adds what it gives to the cells in its reach, or takes just that away again. Twice in a row is once.
    void UpdataGirdNature(bool on);
    bool givesNature() const { return fs_level != 0; }
    // After its level has changed.
    void renewNature();

    // The player owns it, and his restaurant is far enough for its next level.
    bool canBeRaised() const;
    // Off the map, with the ring around it.
    void leaveMap();

    // While a finger drags it: whether it could stay where it is now.
    enum class Drag { none, free, taken } OutLayer_Key = Drag::none;
    TilePoint Move_Point;  // where the drag has brought it

private:
    int fs_level = 0;  // whose values its surroundings have; 0 = none
};

// What stands on the floor: tables, the checkout, stoves, ornaments.
class StandingAdorn : public AdornNode {
public:
    using AdornNode::AdornNode;

    TilePoint Prop_Size{1, 1};  // cells along m and along n, as it is turned now
    std::int64_t Z_Order = 0;
    std::vector<TilePoint> Nature_Tab;  // the cells that show what it gives

    // Red as soon as one of its cells has lost its floor.
    virtual void CheckOnFloorIndex() {}
    // The free cells from which it can be reached.
    virtual std::vector<TilePoint> getWrapToAbs() const { return {}; }
    // Whether it is marked as out of reach.
    virtual void setErrorTip(bool shown) = 0;
};
