#pragma once

#include "scene.pb.h"

struct Visit;

// Gives the guest a story to tell, if it is time for another one.
void bringStory(Visit& visit, wire::CustomerRecord& guest);
