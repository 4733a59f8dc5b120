#pragma once

#include "rules/formulas/Pets.h"

struct Visit;

// What the player's running adverts add, in percent: of a review for each guest, of the bill, of the guests who come.
int advertised(Visit& visit, effects::Effect_Type effect);
