#pragma once

#include <cstdint>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Activities. Not there yet.
class DyActivityModule {
public:
    void init() { notThereYet("activities"); }

    bool waiting = false;  // a reward can be taken
    bool checkRedPoint() const { return waiting; }

    // When the pack for new players ends; 0 = to be computed.
    std::int64_t residentPaySevenTime = 0;
};
inline Shared<DyActivityModule> DyActivity;
