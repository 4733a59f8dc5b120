#include "app/models/PayCtrl.h"

#include "app/NotThereYet.h"

void PayCtrl::init() { notThereYet("payment"); }
