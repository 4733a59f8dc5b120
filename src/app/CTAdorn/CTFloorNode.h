#pragma once

#include "app/CTAdorn/CellAdorn.h"
#include "engine/ui/Image.h"

// A floor tile. Furniture can only stand on tiles.
class CTFloorNode : public CellAdorn {
public:
    CTFloorNode(const AdornRecord& record, int furniture_type);

    void MoveTouchEvent(const AdornMove& move) override;
    void initImagePath() override;
    engine::Vec2 middle() const override;
    void layEverywhere() override;
    Node* art() const override { return Floor_Image.get(); }

private:
    bool isFree(TilePoint cell) const override;
    void mark(TilePoint cell, bool taken) override;
    void standOn(TilePoint cell) override;
    void lift(bool up) override;
    void leaveList() override;
    engine::Ref<Node> createJudge() const override;
    void paintJudge(Node& judge, int color) const override;

    engine::Ref<engine::Image> Floor_Image;
};
