#pragma once

#include "app/Shared.h"

// Remembers which animation files were taken in, since the engine keeps them until told otherwise.
class QvFixEngineBugModule {
public:
    QvFixEngineBugModule();
    // Lets go of every animation file taken in since the last time. What is on screen stays whole.
    void clearArmatureCache();
};
inline Shared<QvFixEngineBugModule> QvFixEngineBug;
