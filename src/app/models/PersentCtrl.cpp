#include "app/models/PersentCtrl.h"

#include "app/NotThereYet.h"

void PersentCtrl::init() { notThereYet("sign-in and gift packs"); }
