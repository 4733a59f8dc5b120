#include "app/models/MenuCtrl.h"

#include "app/NotThereYet.h"

void MenuCtrl::init() { notThereYet("recipes"); }
