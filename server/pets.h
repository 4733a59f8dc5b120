#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// A pet as it comes to this player, content with the pay it expects.
wire::PetData newPet(const Tables& tables, const save::Player& owner, int pet_id);
int petOfSkin(int skin_id);

// What the whole staff is paid for each guest.
int staffPay(const save::Player& player);
// Makes the staff a little more loyal where the pay is fair, and less where it is not.
void changeLoyalty(Visit& visit);
