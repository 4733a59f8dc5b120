#pragma once

#include "app/CTAdorn/CellAdorn.h"
#include "engine/ui/Image.h"

// A window, a lamp or a picture. Hangs over the wallpaper, on as many pieces of one wall as it is wide.
class CTWallProp : public CellAdorn {
public:
    CTWallProp(const AdornRecord& record, int furniture_type);

    static int widthOf(int prop_id);
    // Whether the ornament fits on one wall with its whole width, from the piece of wall `first` on.
    static bool fitsOnWall(int prop_id, TilePoint first);

    void MoveTouchEvent(const AdornMove& move) override;
    // Only returns whether the ornament can be upgraded: no arrow shows on a wall.
    bool CheckAdornUpLevel() override { return canBeRaised(); }
    void initImagePath() override;
    bool coversGround() const override { return false; }

private:
    TilePoint piece(TilePoint first, int index) const;
    bool isFree(TilePoint first) const override;
    void mark(TilePoint first, bool taken) override;
    void standOn(TilePoint first) override;
    void lift(bool up) override;
    void leaveList() override;
    engine::Ref<Node> createJudge() const override;
    void paintJudge(Node& judge, int color) const override;

    const int prop_width;
    engine::Ref<engine::Image> Wall_Prop_Image;
    engine::Ref<Node> figure;
    engine::Vec2 place;
};
