#pragma once

#include <span>
#include <vector>

#include "app/LayoutMap.h"
#include "rules/formulas/Recipes.h"

// One taste: a star, Image_2, at one of the ten places of its track, Image_1. A taste that the dish lacks has none.
void showTaste(engine::Node& row, int points);

// What a dish is like: the numbers and tracks of a MenuUI/Node_leida that stands in a screen.
class MenuStateView {
public:
    MenuStateView() = default;
    explicit MenuStateView(engine::Node& leida);

    void clean();
    void initFoodMenuInfoView(int menu_id, int gird_id);
    // The attributes hold the bonus of the level, which is shown apart.
    void show(const recipes::Attributes& attributes, const Tastes& tastes, int bonus);
    // What a guest asks for, and on each track the range of the taste that the current chapter likes.
    void initCustomerInfoView(const recipes::Attributes& wishes);

private:
    LayoutMap map;
};

// What a dish is made of: main materials and seasonings, each in cells of their own. What finds no cell is not shown.
class MaterialCells {
public:
    // A dish's card has the frames of recipes, and shows only the first entry of a material.
    enum class Place { panel, card };

    MaterialCells() = default;
    MaterialCells(std::vector<LayoutMap> main, std::vector<LayoutMap> relish, Place place = Place::panel)
        : cells{std::move(main), std::move(relish)}, place(place) {}

    void show(std::span<const recipes::Amount> materials) const;

private:
    std::vector<LayoutMap> cells[2];
    Place place = Place::panel;
};
