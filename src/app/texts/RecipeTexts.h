#pragma once

#include "app/Language.h"

namespace texts {

struct Recipes {
    COLUMNS;
    TEXTS(get_friend_material, give_up_menu, is_save_grid_menu, max_menu_exp, menu_alert, menu_not);
    TEXTS(menu_produce_success, new_prices, not_enought_chip, not_enought_gold, not_enought_material);
    TEXTS(not_enought_menu_chip, not_forever_material, not_front, not_last, not_menu_grid, replace_main_menu);
    TEXTS(replace_menu_name, stays_off_menu, to_spices);
    FORMATS(1, ct_level_open, is_learn_menu, material_overdue, menu_making_time, prop_unlock_grid, sure_add_menu_name);
    FORMATS(1, sure_down_menu_nam);
    FORMATS(2, is_consume_prop_unlock_grid, new_price, replace_earns_less, sure_replace_menu_name, text_grid);
    FORMATS(2, unlock_leaves_too_few);
    LISTS(hint_amounts);  // of a seasoning, in the Japan edition
};

struct RecipeLevel {
    COLUMNS;
    TEXTS(Text_lvltip_M);
};

}  // namespace texts
