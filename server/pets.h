#pragma once

#include "rules/formulas/Pets.h"
#include "server/save.pb.h"
#include "server/tables.h"

// A new pet for this player, fully loyal and with the pay it expects.
wire::PetData newPet(const Tables& tables, const save::Player& owner, int pet_id);
// Null if the player doesn't have the pet.
const wire::PetData* findPet(const save::Player& player, int pet_id);
// Like findPet(), but the pet can be changed. Refuses the request if the player doesn't have it.
wire::PetData& ownPet(save::Player& player, int pet_id);
int expectedPay(const Tables& tables, const wire::PetData& pet);
