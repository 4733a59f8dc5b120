#pragma once

#include "app/Shared.h"

// Plays stories as dialogues. Nothing calls it yet.
class StoryNodeModule {};
inline Shared<StoryNodeModule> StoryNode;
