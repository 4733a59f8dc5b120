#include "app/models/RankCtrl.h"

#include "app/NotThereYet.h"

void RankCtrl::init() { notThereYet("boards"); }
