#pragma once

#include "app/CTAdorn/AdornControls.h"
#include "app/DataCenter/AdornNode.h"

// What covers a cell of the floor or of a wall, or hangs there. Dragged while the brush is on, what covers it leaves a
// copy of itself on every bare cell that it stood on.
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
    // At the end of construction.
    void takeFirstPlace();
    void dragTo(TilePoint cell);

    virtual bool isFree(TilePoint cell) const = 0;
    virtual void mark(TilePoint cell, bool taken) = 0;
    virtual void standOn(TilePoint cell) = 0;
    // Draws it a little higher, or back in its place.
    virtual void lift(bool up) = 0;
    virtual void leaveList() = 0;
    virtual engine::Ref<Node> createJudge() const = 0;
    virtual void paintJudge(Node& judge, int color) const = 0;

private:
    void setNodeState(bool taken);
    void MoveAddFloor(TilePoint cell) const;

    engine::Ref<Node> judgeUI;  // green or red
};
