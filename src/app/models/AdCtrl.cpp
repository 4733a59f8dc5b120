#include "app/models/AdCtrl.h"

#include "app/NotThereYet.h"

void AdCtrl::init() { notThereYet("adverts"); }
