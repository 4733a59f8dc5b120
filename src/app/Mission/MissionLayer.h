#pragma once

#include "app/ScreenLayer.h"

class BaseMissionLayer;
class QvCheckBoxGroup;

// The player's missions, a tab for each class.
class MissionLayer : public ScreenLayer {
public:
    explicit MissionLayer(int mission_class = 0);

    void onClose();
    // For the tutorial: the mission's row, if it is in sight.
    LayoutMap CheckGuide(int mission_id) const;

private:
    void dismiss() override { onClose(); }
    void checkBoxCallFunc(int position);
    void showMarks();

    engine::Ref<QvCheckBoxGroup> checkBoxGroup;
    engine::Ref<BaseMissionLayer> list;
};
