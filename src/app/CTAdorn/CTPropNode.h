#pragma once

#include <optional>

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"

// A place at a table or a stove.
struct AdornSeat {
    int index = 0;                      // 1 = taken
    engine::Weak<engine::Node> nodeUI;  // holds the guest who sits here
    engine::Weak<engine::Node> menuUI;  // holds the dish
};

// A piece of furniture on the floor: a table with its chairs, the checkout, a stove, an ornament.
class CTPropNode : public StandingAdorn {
public:
    CTPropNode(const AdornRecord& record, int furniture_type);

    void MoveTouchEvent(const AdornMove& move) override;
    void EndTouchEvent() override;
    void showJudgeLayer() override;
    void hideJudgeLayer() override;
    void addCircleNode() override { openRing(*this); }
    bool CheckAdornUpLevel() override;
    void initImagePath() override;
    void removeProp() override;

    engine::Vec2 middle() const override;
    TilePoint covered() const override { return Prop_Size; }
    bool canTurn() const override { return true; }
    void changeMyFix() override;
    Node* art() const override { return &uimap["prop_layer"]; }
    Node* marks() const override { return &uimap["judge_layer"]; }
    Node* errorTip() const override { return ErrorTip.get(); }
    bool CheckOnBrushIndex() override;
    void CheckOnFloorIndex() override;

    // ---- for guests and staff ----
    int size_type = 0;                    // seats of a table, size of a stove
    std::vector<AdornSeat> SitTab;        // a table's seats, or a stove's places, filled from the first free one
    engine::Weak<engine::Node> pos_node;  // holds the cook or the cashier
    // Returns the cell of a seat at the table. Seats count from 1.
    std::optional<TilePoint> getSitPosToMap(int seat) const;
    std::vector<TilePoint> getWrapToAbs() const override;
    void setErrorTip(bool shown) override;

private:
    TilePoint farCorner() const { return Origin_Point + Prop_Size - TilePoint{1, 1}; }

    void setPropNodeFix(TilePoint cell, int direction);
    void settle();
    void turnRed();
    void getSitDownPos();
    void setNodeState(bool taken);
    void ChangeNodeRect(TilePoint cell);
    bool getRectAndWrap(TilePoint cell);
    void CleanLastNature();
    void UpdateFsGird(bool shown) const;
    void standOn(TilePoint cell);
    void lift(bool up);

    void showTable();
    void showStove();
    void showOrnament();

    std::vector<AdornFacing> Node_Fix_Array;
    LayoutMap uimap;
    int OverTurn = 1;
    bool judgeVis = false;  // true while the marks are hidden
    engine::Ref<engine::Image> ErrorTip;
    engine::Ref<engine::Node> figure;  // of an ornament that moves
};
