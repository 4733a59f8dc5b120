#pragma once

#include "app/CTAdorn/AdornControls.h"
#include "app/DataCenter/AdornNode.h"
#include "app/LayoutMap.h"
#include "engine/ui/Image.h"

// The door. It stands where the room has its way in, and can only be exchanged for another.
class CTDoorNode : public AdornNode {
public:
    CTDoorNode(const AdornRecord& record, int furniture_type);

    void showJudgeLayer() override;
    void hideJudgeLayer() override;
    void addCircleNode() override { openRing(*this); }
    bool CheckAdornUpLevel() override;
    void initImagePath() override;
    void removeProp() override;
    engine::Vec2 middle() const override;

private:
    void setNodeState(bool taken);

    LayoutMap Door_UI;
    engine::Ref<engine::Image> judgeUI;
};
