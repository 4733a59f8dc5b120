#pragma once

#include <vector>

#include "rules/formulas/Recipes.h"
#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// A recipe as it is learned: one open slot, and in it the plain dish.
wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id, int level = 1);

// Refuses the request when the player has no such recipe.
wire::UnlockMenuData& ownRecipe(save::Player& player, int menu_id);
// The dish in a slot of a recipe, or nothing.
const wire::FoodData* findDish(const save::Player& player, int menu_id, int gird_id);
// What a dish is made of; without a list, of the plain materials of its recipe.
std::vector<recipes::Material> ingredientsOf(const Tables& tables, const wire::FoodData& dish);
// What they cost, with what the staff knows to save.
int materialCost(const Tables& tables, const save::Player& player, int menu_id, int gird_id);
// Seconds for which the player may still use it: 0 without a stock that is good, or kitchen::forEver.
std::int64_t materialTimeLeft(const Visit& visit, int material_id);
// Refuses the request when a material of the dish has run out.
void checkMaterials(const Visit& visit, const wire::FoodData& dish);
