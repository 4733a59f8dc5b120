#pragma once

#include "rules/tables/Columns.h"

// What the restaurant can cook.

struct MenuRow {
    COLUMNS;
    NUMBERS(menu_id);
    TEXTS(menu_name);
    NUMBERS(menu_quality, cuisine);
    TEXTS(cuisine_name);
    NUMBERS(colza);
    TEXTS(colza_name);
    NUMBERS(veg);
    TEXTS(veg_name, menu_desc);
    NUMBERS(menu_info);  // seconds to cook one dish
    NUMBERS(color, smell, taste, quantity, shape);
    NUMBERS(sour, sweet, bitter, spicy, sault, fresh);
    NUMBERS(prop1, prop2, prop3, prop4, prop5, prop6, prop7, prop8);  // main materials, 0 for an empty place
    NUMBERS(group_id1, group_id2, group_id3, group_id4, group_id5, group_id6, group_id7, group_id8);
    NUMBERS(prop1_num, prop2_num, prop3_num, prop4_num, prop5_num, prop6_num, prop7_num, prop8_num);
    // The usual price and the lowest score for each of the eleven grades. The column names are older than the names
    // that players see: "s" is shown as a+, "ss" as s, and so on.
    NUMBERS(c_price, c_score, b_price, b_score, a_price, a_score, s_price, s_score, ss_price, ss_score);
    NUMBERS(sss_price, sss_score, add7_price, add7_score, add8_price, add8_score, add9_price, add9_score);
    NUMBERS(add10_price, add10_score, add11_price, add11_score);
    NUMBERS(cost);                                            // chips for one development
    NUMBERS(chip_cost1, chip_cost2, chip_cost3, chip_cost4);  // chips for the dish slots 2 to 5
    NUMBERS(break_num, menu_chip_id, menu_chip_num);
};

struct MenuLevelRow {
    COLUMNS;
    NUMBERS(menu_level);
    NUMBERS(menu_exp);  // to the next level; -1 at the top level
};

struct MaterialRow {
    COLUMNS;
    NUMBERS(config_id, icon_id, group_id);
    NUMBERS(type);  // 1 main ingredient, 2 seasoning
    NUMBERS(quality);
    TEXTS(name);
    NUMBERS(color, smell, taste, size, model);  // what one unit of a seasoning adds to colour ... shape of a dish
    NUMBERS(sour, sweet, bitter, spicy, sault, fresh);
    NUMBERS(cost);
};

// How well a seasoning suits a recipe.
struct MaterialGroupRow {
    COLUMNS;
    NUMBERS(group_id, menu_id, match);
    TEXTS(name);
    NUMBERS(threshold);
};
