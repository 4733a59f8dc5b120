#include "app/models/PetCtrl.h"

#include "app/NotThereYet.h"

void PetCtrl::init() { notThereYet("pets and staff"); }
