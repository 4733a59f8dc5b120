#pragma once

#include "rules/formulas/Pets.h"

struct Visit;

// How much the player's running adverts add to this effect, in percent. There are adverts for more good reviews, higher
// bills and more guests.
int advertised(Visit& visit, effects::Effect_Type effect);
