#pragma once

#include "app/Language.h"

namespace texts {

struct Decorating {
    COLUMNS;
    TEXTS(adorn_place_fail, go_to_set, is_clear_adorn, is_clear_adorn_deco, is_clear_floor, is_clear_wall);
    TEXTS(least_one_chairs, least_one_kitchens, not_go_to_door, not_have_adorn, not_kitchen, not_road_chairs);
    TEXTS(not_road_door, not_road_door_cashier, not_road_door_chair, not_road_door_kitchen, only_floor_wall);
    TEXTS(only_one_cashier, put_true_position, save_succeed, unknown_adron, nothing_bare);
    TEXTS(maxn_nums, maxn_nums_adorn, maxn_nums_floor);  // the limit is appended
    FORMATS(1, maxn_num_message);                        // the limit, as the Japan edition appends it
};

struct Furniture {
    struct Attributes {
        COLUMNS;
        TEXTS(add, minus, fanwei_zero);
        FORMATS(1, fanwei_greater_zero);
        GROUP(Numbered<Format<2>>, kinds);
        FORMATS(1, others);

        // What an attribute of a decoration does, by its kind.
        std::string describe(int kind, int amount) const {
            if (kind > 10) return others(std::abs(amount));
            return kinds[kind](amount < 0 ? minus : add, std::abs(amount));
        }
        std::string describeRange(int range) const { return range > 0 ? fanwei_greater_zero(range) : fanwei_zero; }
    };

    COLUMNS;
    TEXTS(close_prop_layer, furniture_coin_pink_diamond, item_max_level, keeps_saved_only, max_buy_times);
    TEXTS(not_corgi_skip, not_friend_skip, not_level, not_save_furniture, speed_prop_save);
    FORMATS(1, not_ct_level, not_reach_level_preview);
    FORMATS(1, level_limit);  // the restaurant level that goods or an upgrade ask for
    LISTS(not_prop_skip);     // 2 gold, 3 pink diamonds, 4 decoration coins
    GROUP(Attributes, attribute_desc);
};

}  // namespace texts
