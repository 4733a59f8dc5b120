#include "app/models/AdornCtrl.h"

#include "app/NotThereYet.h"

void AdornCtrl::init() { notThereYet("decorations and their shop"); }
