#pragma once

#include "rules/formulas/Chapters.h"
#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// An event (see server/happened.h): a dish has joined or left the menu, or has another price.
struct MenuChanged {};

// The grade of a dish, and the price recommended for it in this chapter.
chapters::Offer offerOf(const Tables& tables, const ChapterRow& chapter, const wire::FoodData& dish);
// Like offerOf(), but for the recipe's dish on the menu. Grade 0 if there is none.
chapters::Offer offerOnMenu(const Tables& tables, const save::Player& player, int menu_id);
// What the dish in this slot is worth by its grade, whatever the guests can pay; 0 if there is no dish.
int worthOf(const Visit& visit, int menu_id, int gird_id);

// Adapts the price on the menu after the recipe's dish there has changed. `before` is what offerOnMenu() returned
// before the change.
void followDish(Visit& visit, int menu_id, chapters::Offer before);
// Adapts the prices on the menu after the player has left the chapter `before`, whose guests could pay more or less.
void followPurses(Visit& visit, const ChapterRow& before);
