#pragma once

#include <string>
#include <vector>

#include "rules/formulas/Chapters.h"

namespace wire {
class CDevelopmentMenu;
}

// What the player has chosen to cook: a recipe, its materials and the seasonings.
struct DevelopmentSelection {
    int menu_id = 0;
    std::vector<recipes::Amount> materials, seasonings;

    std::vector<recipes::Amount> ingredients() const;  // materials and seasonings
    std::int64_t cost() const;                         // in gold
    wire::CDevelopmentMenu request(int slot, const std::string& name) const;
};

// The dish that the server will make of a selection when it is saved.
struct DishPreview {
    explicit DishPreview(const DevelopmentSelection& selection);

    recipes::Progress before, after;  // of the recipe, before and after the dish is saved
    int bestBefore;                   // the score to beat
    recipes::Dish dish;
    chapters::Offer offer;      // the dish's grade and recommended price
    std::array<int, 3> scores;  // how much of the dish's score the recipe, the qualities and the seasonings give

    int bonus() const { return after.level - 1; }  // what the recipe's level adds to each attribute
};
