#pragma once

#include "app/models/MessageHandlers.h"

// Missions.
class MissionCtrl : public MessageHandlers {
public:
    void init() override;
};
