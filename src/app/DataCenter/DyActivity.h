#pragma once

#include <cstdint>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Activities. Not there yet.
class DyActivityModule {
public:
    void init() { notThereYet("activities"); }

    static constexpr int TIME_RECRUIT = 14;
    // The id of the running activity of this type; 0 = none.
    int isActivityOpen(int /*type*/) const { return notThereYet("activities"), 0; }

    bool waiting = false;  // a reward can be taken
    bool checkRedPoint() const { return waiting; }

    // When the pack for new players ends; 0 = to be computed.
    std::int64_t residentPaySevenTime = 0;
};
inline Shared<DyActivityModule> DyActivity;
