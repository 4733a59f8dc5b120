#pragma once

#include "app/Shared.h"

// The walks of guests and staff. Nobody walks yet.
class CTSearchPathModule {
public:
    // Whether guests are inside, whose murmur can be heard.
    bool checkSonForSound() const { return false; }
};
inline Shared<CTSearchPathModule> CTSearchPath;
