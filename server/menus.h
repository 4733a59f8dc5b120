#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

// The grade of the recipe's dish on the menu, 1 to 11; 0 if there is none.
int gradeOnMenu(const Tables& tables, const save::Player& player, int menu_id);
