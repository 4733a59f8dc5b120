#pragma once

#include "pet.pb.h"

struct Visit;

// Raises the pet's favour, at most to the `highest` level, opens the skill slots of the levels that it reaches, and
// tells the client.
void gainFavour(Visit& visit, wire::PetData& pet, std::int64_t favour, int highest);
