#pragma once

#include "rules/formulas/Pets.h"
#include "server/save.pb.h"
#include "server/tables.h"

// A pet as it comes to this player, content with the pay it expects.
wire::PetData newPet(const Tables& tables, const save::Player& owner, int pet_id);
// Nothing for a pet that the player doesn't have.
const wire::PetData* findPet(const save::Player& player, int pet_id);
// The same, to be changed; refuses the request for any other.
wire::PetData& ownPet(save::Player& player, int pet_id);
int expectedPay(const Tables& tables, const wire::PetData& pet);
