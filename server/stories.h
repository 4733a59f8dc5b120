#pragma once

#include "scene.pb.h"

struct Visit;

// Now and then a guest has something to tell.
void bringStory(Visit& visit, wire::CustomerRecord& guest);
