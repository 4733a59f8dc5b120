#pragma once

#include "app/Shared.h"

// Plays stories as dialogues. Nothing calls it yet.
class StoryNodeModule {
public:
    int last_story_id = 0;  // of the story that is being told; 0 = none
};
inline Shared<StoryNodeModule> StoryNode;
