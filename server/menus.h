#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

// A recipe as it is learned: one open slot, and in it the plain dish.
wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id);

// What the materials of a dish cost.
int materialCost(const Tables& tables, const save::Player& player, int menu_id, int gird_id);

// The grade of a score, 1 to 11, and that of the recipe's dish on the menu, 0 if there is none.
int grade(const Table::Row& recipe, int score);
int gradeOnMenu(const Tables& tables, const save::Player& player, int menu_id);
