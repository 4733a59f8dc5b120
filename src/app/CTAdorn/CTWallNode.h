#pragma once

#include "app/CTAdorn/CellAdorn.h"
#include "engine/ui/Image.h"

// Wallpaper on one piece of a wall.
class CTWallNode : public CellAdorn {
public:
    CTWallNode(const AdornRecord& record, int furniture_type);

    void MoveTouchEvent(const AdornMove& move) override;
    void initImagePath() override;
    engine::Vec2 middle() const override;
    void layEverywhere() override;

private:
    bool isFree(TilePoint cell) const override;
    void mark(TilePoint cell, bool taken) override;
    void standOn(TilePoint cell) override;
    void lift(bool up) override;
    void leaveList() override;
    engine::Ref<Node> createJudge() const override;
    void paintJudge(Node& judge, int color) const override;

    engine::Ref<engine::Image> Wall_Image;
    engine::Vec2 place;
};
