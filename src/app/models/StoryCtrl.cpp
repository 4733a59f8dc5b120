#include "app/models/StoryCtrl.h"

#include "app/NotThereYet.h"

void StoryCtrl::init() { notThereYet("stories"); }
