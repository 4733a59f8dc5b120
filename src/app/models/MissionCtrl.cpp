#include "app/models/MissionCtrl.h"

#include "app/NotThereYet.h"

void MissionCtrl::init() { notThereYet("missions"); }
