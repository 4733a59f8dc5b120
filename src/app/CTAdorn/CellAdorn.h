#pragma once

#include "app/CTAdorn/AdornControls.h"
#include "app/DataCenter/AdornNode.h"

// A decoration that covers a cell of the floor or of a wall, or hangs on a wall. While the brush is on, a floor tile or
// wallpaper that is dragged leaves a copy of itself on every bare cell that it passes.
class CellAdorn : public AdornNode {
public:
    using AdornNode::AdornNode;

    void EndTouchEvent() override;
    void MoveOnMapPos(TilePoint cell, bool settle) override;
    void showJudgeLayer() override;
    void hideJudgeLayer() override;
    void addCircleNode() override { openRing(*this); }
    bool CheckOnBrushIndex() override;
    void removeProp() override;
    bool coversGround() const override { return true; }
    Node* marks() const override { return judgeUI.get(); }

protected:
    // Derived classes call this at the end of their constructors.
    void takeFirstPlace();
    void dragTo(TilePoint cell);

    virtual bool isFree(TilePoint cell) const = 0;
    virtual void mark(TilePoint cell, bool taken) = 0;
    virtual void standOn(TilePoint cell) = 0;
    // Draws the decoration a little higher, or back in its place.
    virtual void lift(bool up) = 0;
    virtual void leaveList() = 0;
    virtual engine::Ref<Node> createJudge() const = 0;
    virtual void paintJudge(Node& judge, int color) const = 0;

private:
    void setNodeState(bool taken);
    void MoveAddFloor(TilePoint cell) const;

    engine::Ref<Node> judgeUI;  // the mark, green or red
};
