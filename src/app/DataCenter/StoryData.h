#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Stories. Not there yet.
class StoryDataModule {
public:
    void init() { notThereYet("stories"); }
};
inline Shared<StoryDataModule> StoryData;
