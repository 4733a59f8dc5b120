#include "app/models/LeagueCtrl.h"

#include "app/NotThereYet.h"

void LeagueCtrl::init() { notThereYet("the league"); }
