#pragma once

#include "app/Shared.h"

// The walls of the restaurant. So far only whether the front ones show.
class CTWallDataModule {
public:
    bool Down_Wall_See = true;
};
inline Shared<CTWallDataModule> CTWallData;
