#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

// A recipe as it is learned: one open slot, and in it the plain dish.
wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id);
