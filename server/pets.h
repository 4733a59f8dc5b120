#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

// A pet as it arrives, content with the pay it expects.
wire::PetData newPet(const Tables& tables, int pet_id);
