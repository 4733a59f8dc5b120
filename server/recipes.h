#pragma once

#include <vector>

#include "rules/formulas/Recipes.h"
#include "server/save.pb.h"
#include "server/tables.h"

struct Visit;

// A newly learned recipe: it has one open slot, with the plain dish in it.
wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id, int level = 1);

// Refuses the request when the player has no such recipe.
wire::UnlockMenuData& ownRecipe(save::Player& player, int menu_id);
// The dish in a slot of a recipe, or nothing.
const wire::FoodData* findDish(const save::Player& player, int menu_id, int gird_id);
// The ingredients of a dish; if it lists none, the plain materials of its recipe.
std::vector<recipes::Material> ingredientsOf(const Tables& tables, const wire::FoodData& dish);
// What the ingredients of the dish in this slot cost, less what the staff's notes save; 0 without a dish.
int materialCost(const Tables& tables, const save::Player& player, int menu_id, int gird_id);
// Seconds for which the player can still use the material: 0 if he has none or it has run out, or kitchen::forEver.
std::int64_t materialTimeLeft(const Visit& visit, int material_id);
// Refuses the request when a material of the dish has run out.
void checkMaterials(const Visit& visit, const wire::FoodData& dish);
