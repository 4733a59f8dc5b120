#pragma once

#include "app/Shared.h"

// Missions. So far only whether one waits to be seen to.
class MissionDataModule {
public:
    bool waiting = false;
    bool checkRedPoint() const { return waiting; }
};
inline Shared<MissionDataModule> MissionData;
