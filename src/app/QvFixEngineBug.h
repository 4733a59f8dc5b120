#pragma once

#include "app/Shared.h"

// Remembers which animation files have been added, since the engine keeps them until they are removed.
class QvFixEngineBugModule {
public:
    QvFixEngineBugModule();
    // Removes every animation file that was added since the last call. What is on the screen stays intact.
    void clearArmatureCache();
};
inline Shared<QvFixEngineBugModule> QvFixEngineBug;
