#pragma once

#include <span>
#include <vector>

#include "app/LayoutMap.h"
#include "rules/formulas/Recipes.h"

// Shows one taste as a star (Image_2) at one of the ten places of its track (Image_1), or no star if the dish lacks it.
void showTaste(engine::Node& row, int points);

// Shows the attributes and tastes of a dish in a MenuUI/Node_leida that is part of a screen.
class MenuStateView {
public:
    MenuStateView() = default;
    explicit MenuStateView(engine::Node& leida);

    void clean();
    void initFoodMenuInfoView(int menu_id, int gird_id);
    // `attributes` include the bonus of the recipe's level, which is shown separately.
    void show(const recipes::Attributes& attributes, const Tastes& tastes, int bonus);
    // Shows what a guest asks for, and marks on each track the range of the taste that the current chapter likes.
    void initCustomerInfoView(const recipes::Attributes& wishes);

private:
    LayoutMap map;
};

// Shows what a dish is made of: main materials and seasonings, each in their own cells. Those that find no free cell
// are not shown.
class MaterialCells {
public:
    // On a dish's card the cells have small frames, and a material that is listed twice shows only once.
    enum class Place { panel, card };

    MaterialCells() = default;
    MaterialCells(std::vector<LayoutMap> main, std::vector<LayoutMap> relish, Place place = Place::panel)
        : cells{std::move(main), std::move(relish)}, place(place) {}

    void show(std::span<const recipes::Amount> materials) const;

private:
    std::vector<LayoutMap> cells[2];
    Place place = Place::panel;
};
