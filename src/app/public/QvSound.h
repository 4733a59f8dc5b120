#pragma once

#include <string_view>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Music, sound effects and voices.
class QvSoundModule {
public:
    void init() { notThereYet("sound"); }
    void playUISound(std::string_view) {}
    void ClearAudio() {}
};
inline Shared<QvSoundModule> QvSound;
