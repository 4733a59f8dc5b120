#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Stories of pets. Not there yet.
class DyPetStoryModule {
public:
    void init() { notThereYet("pet stories"); }
};
inline Shared<DyPetStoryModule> DyPetStory;
