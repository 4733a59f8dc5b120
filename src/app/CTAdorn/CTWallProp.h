#pragma once

#include "app/DataCenter/AdornNode.h"
#include "engine/ui/Image.h"

// A window, a lamp or a picture. Hangs over the wallpaper, on as many pieces of one wall as it is wide.
class CTWallProp : public AdornNode {
public:
    CTWallProp(const AdornRecord& record, int furniture_type);

    static int widthOf(int prop_id);
    // Whether its whole width finds wall there.
    static bool fitsOnWall(int prop_id, TilePoint first);

    void MoveTouchEvent(const AdornMove& move) override;
    void EndTouchEvent() override;
    void showJudgeLayer() override;
    void hideJudgeLayer() override;
    void addCircleNode() override;
    // Says so only; no arrow shows on a wall.
    bool CheckAdornUpLevel() override { return canBeRaised(); }
    void initImagePath() override;
    bool CheckOnBrushIndex() override;
    void removeProp() override;

private:
    TilePoint piece(TilePoint first, int index) const;
    bool isFree(TilePoint first) const;
    void setNodeState(bool taken);
    void standOn(TilePoint first);
    void test(TilePoint first);

    const int prop_width;
    engine::Ref<engine::Image> Wall_Prop_Image;
    engine::Ref<engine::Node> judgeUI, figure;
    engine::Vec2 place;
};
