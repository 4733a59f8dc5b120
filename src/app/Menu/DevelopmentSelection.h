#pragma once

#include <string>
#include <vector>

#include "rules/formulas/Chapters.h"

namespace wire {
class CDevelopmentMenu;
}

// What the player has put into the pot.
struct DevelopmentSelection {
    int menu_id = 0;
    std::vector<recipes::Amount> materials, seasonings;

    std::vector<recipes::Amount> ingredients() const;  // all of them
    std::int64_t cost() const;                         // in gold
    wire::CDevelopmentMenu request(int slot, const std::string& name) const;
};

// The dish that the server will make of a selection when it is saved.
struct DishPreview {
    explicit DishPreview(const DevelopmentSelection& selection);

    recipes::Progress before, after;  // of the recipe
    int bestBefore;                   // the score to beat
    recipes::Dish dish;
    chapters::Offer offer;      // its grade and the recommended price
    std::array<int, 3> scores;  // what the recipe, the qualities and the seasonings give of the dish's

    int bonus() const { return after.level - 1; }  // in each attribute
};
