#include "app/models/ActivityCtrl.h"

#include "app/NotThereYet.h"

void ActivityCtrl::init() { notThereYet("activities"); }
