#pragma once

#include "app/models/MessageHandlers.h"

namespace wire {
class SGetMainSceneInfo;
class SSceneChangeLevel;
class SUpdateCustomer;
}  // namespace wire

// The restaurant as a whole: its level, size, rating and opening hours.
class MainSceneInfoCtrl : public MessageHandlers {
public:
    void init() override;

private:
    void onMainSceneInfo(const wire::SGetMainSceneInfo& msg);
    void onChangeLevel(const wire::SSceneChangeLevel& msg);
    void onCustomers(const wire::SUpdateCustomer& msg);

    bool resized = false;  // the room has grown, and its new content is on the way
};
