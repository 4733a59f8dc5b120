#pragma once

#include "app/Shared.h"

// The walks of guests and staff. Nobody walks yet.
class CTSearchPathModule {
public:
    // Whether guests are inside, whose murmur can be heard.
    bool checkSonForSound() const { return false; }
    // Puts the figures of the staff where the staff team says.
    void UpdataHeroTeam() {}
};
inline Shared<CTSearchPathModule> CTSearchPath;
