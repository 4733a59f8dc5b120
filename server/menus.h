#pragma once

#include "rules/formulas/Chapters.h"
#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// A dish has come or gone, or has another price.
struct MenuChanged {};

// What a dish is offered at in this street.
chapters::Offer offerOf(const Tables& tables, const ChapterRow& chapter, const wire::FoodData& dish);
// The same for the recipe's dish on the menu; grade 0 if there is none.
chapters::Offer offerOnMenu(const Tables& tables, const save::Player& player, int menu_id);
// What dishes of its grade are worth, whoever comes by; 0 without a dish.
int worthOf(const Visit& visit, int menu_id, int gird_id);

// The recipe's dish on the menu was offered so before it changed.
void followDish(Visit& visit, int menu_id, chapters::Offer before);
// The owner has come from that chapter, whose guests had other purses.
void followPurses(Visit& visit, const ChapterRow& before);
