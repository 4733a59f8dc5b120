#pragma once

#include <functional>
#include <string>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Plays stories as dialogues.
class StoryNodeModule {
public:
    int last_story_id = 0;  // of the story that is being told; 0 = none

    // A guest who tells one gives his model, his name and his id first, and whether it was told before.
    int petId = 0;
    std::string petName;
    int last_npc_id = 0;
    int has_finsh_story_id = 0;
    void showStory(int /*story_id*/, std::function<void()> /*ended*/ = {}, int /*z*/ = 0) { notThereYet("stories"); }
};
inline Shared<StoryNodeModule> StoryNode;
