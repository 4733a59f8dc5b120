#pragma once

#include "rules/tables/Columns.h"

// Items, head icons and rewards, and the game's constants.

struct ConstRow {
    COLUMNS;
    TEXTS(key, value);
};

struct PropRow {
    COLUMNS;
    NUMBERS(config_id, pic_id);
    TEXTS(name, desc);
    NUMBERS(quality, sale_price);
    NUMBERS(use_type);    // a UseType
    NUMBERS(use_value1);  // of food: the species it suits
    NUMBERS(use_value2);  // of food: the favour it gives; of loyalty items: the loyalty
    NUMBERS(is_use);
};

// One entry of a reward group. The entries of a group stand in the order in which they are shown.
struct RewardRow {
    COLUMNS;
    NUMBERS(reward_id);
    NUMBERS(reward_type, item_id);  // a Reward_Type, and a row of the table it names
    NUMBERS(number);                // of icons and materials: seconds, -1 for ever
    NUMBERS(range, rate);
};

struct HeadRow {
    COLUMNS;
    NUMBERS(config_id);
    TEXTS(name);
    NUMBERS(quality);
    NUMBERS(type);  // 1 pet, 2 dish, 3 activity, 4 group, 5 skin
    TEXTS(desc);
    NUMBERS(skill_type, skill_value);
    TEXTS(skill_desc);
};
