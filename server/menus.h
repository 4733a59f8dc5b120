#pragma once

#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// A dish has come or gone, or has another price.
struct MenuChanged {};

// The grade of the recipe's dish on the menu, 1 to 11; 0 if there is none.
int gradeOnMenu(const Tables& tables, const save::Player& player, int menu_id);
// What is recommended for the grade of such a dish; 0 without one.
int recommendedPrice(const Visit& visit, int menu_id, int gird_id);

// The recipe's dish on the menu was of that grade. At the price of another it would sell at a loss, or not at all.
void followGrade(Visit& visit, int menu_id, int before);
// The owner has come from that chapter, whose guests had other purses.
void followPurses(Visit& visit, const ChapterRow& before);
