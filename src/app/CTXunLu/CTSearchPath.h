#pragma once

#include "app/Shared.h"

namespace wire {
class CustomerReply;
}

// The walks of guests and staff. Nobody walks yet.
class CTSearchPathModule {
public:
    // The guest has paid, or must go: shows what he brought, and leaves. Without earnings he just leaves.
    void UpdataGukeState(const wire::CustomerReply&) {}
    // Whether guests are inside, whose murmur can be heard.
    bool checkSonForSound() const { return false; }
    // Puts the figures of the staff where the staff team says.
    void UpdataHeroTeam() {}
};
inline Shared<CTSearchPathModule> CTSearchPath;
