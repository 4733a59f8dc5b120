#pragma once

#include "rules/tables/Columns.h"

// The restaurant, its decorations and the people who visit it.

struct RestaurantLevelRow {
    COLUMNS;
    NUMBERS(res_level);
    NUMBERS(res_exp);  // fills the level's bar; -1 at the top level
    NUMBERS(menu_max, employee_max);
};

struct FurnitureRow {
    COLUMNS;
    NUMBERS(furniture_id);
    TEXTS(furniture_name);
    NUMBERS(furniture_quality, theme_type);
    NUMBERS(furniture_type);  // a Furniture_Type
    NUMBERS(coexist);
    TEXTS(furniture_desc);
    NUMBERS(connection);
    NUMBERS(furniture_wide, furniture_long);  // cells along m and along n
    NUMBERS(sell_price, start_level);
    NUMBERS(table_num);  // a table's seats, a stove's size
    NUMBERS(max_num);
    NUMBERS(direct, pic_num);
};

struct FurnitureLevelRow {
    COLUMNS;
    NUMBERS(furniture_id, model_id, furniture_lvl, pic_id);
    NUMBERS(prop_id, prop_num);  // the price of the upgrade into this level
    NUMBERS(attribute1, attribute1_value, attribute1_range);
    NUMBERS(attribute2, attribute2_value, attribute2_range);
    NUMBERS(attribute3, attribute3_value, attribute3_range);
    NUMBERS(use_lvl, cost, if_animation);
};

struct RestaurantThemeRow {
    COLUMNS;
    NUMBERS(theme_id);
    TEXTS(theme_name, theme_desc);
    NUMBERS(suit_lvl, suit_type1, value1, suit_type2, value2, suit_type3, value3);
};

struct CustomerRow {
    COLUMNS;
    NUMBERS(customer_type_id);
    NUMBERS(environment_require, environment_require_float, comfort_require, comfort_require_float);
    NUMBERS(wait_require, wait_require_float, color_require, color_require_float);
    NUMBERS(smell_require, smell_require_float, taste_require, taste_require_float);
    NUMBERS(quantity_require, quantity_require_float, shape_require, shape_require_float);
};

struct CustomerNameRow {
    COLUMNS;
    NUMBERS(customer_id);  // the figure's model
    TEXTS(name1, name2, name3);
};

struct CustomerCommentRow {
    COLUMNS;
    NUMBERS(comment_type, customer_id, comment_condition);
    TEXTS(comment);
};

struct ChapterRow {
    COLUMNS;
    NUMBERS(chapter_id);
    TEXTS(chapter_name);
    NUMBERS(customer_time, customer_num_min, customer_num_max);
    NUMBERS(sour_min, sour_max, sour_add, sweet_min, sweet_max, sweet_add, bitter_min, bitter_max, bitter_add);
    NUMBERS(spicy_min, spicy_max, spicy_add, sault_min, sault_max, sault_add, fresh_min, fresh_max, fresh_add);
    NUMBERS(gold, gold_flaot);
    NUMBERS(customer_type1, customer_type2, customer_type3, customer_type4, customer_type5);
    NUMBERS(weight1, weight2, weight3, weight4, weight5);
    NUMBERS(res_lv_limit, player_lv_limit);
    NUMBERS(chapter_pic, chapter_bg);
    NUMBERS(act);    // 1: listed only while an activity names it
    NUMBERS(charm);  // 0: the staff needs none
};

// One line of a story.
struct StoryRow {
    COLUMNS;
    NUMBERS(story_id);
    NUMBERS(story_type);  // 1 plain, 2 branching
    NUMBERS(active_scene, active_chapter, active_times, res_lvl, res_lvl_max, player_lvl, player_lvl_max);
    NUMBERS(pet_id, pre_story_id, finsh_mission_id, active_type, active_rate, customer_id);
    NUMBERS(character_pos);  // 1 left, 2 middle, 3 right, 0 none
    NUMBERS(character_id);   // 0 nobody, 1 the manager, -1 the customer, 5001 to 5999 a customer model, else a pet
    TEXTS(character_name);
    NUMBERS(character_express);
    NUMBERS(story1_id);  // the line's number within the story
    TEXTS(story1_desc, music1);
    NUMBERS(reward_id, mission_id, is_pre);
    TEXTS(story2_id, music2);  // text and voice of a branching line
    NUMBERS(isdialogue);
    TEXTS(story2_desc1);
    NUMBERS(reward_id1, mission_id1, story2_goto1);
    TEXTS(story2_desc2);
    NUMBERS(reward_id2, mission_id2, story2_goto2);
    TEXTS(story2_desc3);
    NUMBERS(reward_id3, mission_id3, story2_goto3);
};

struct CrossmapTipRow {
    COLUMNS;
    NUMBERS(tip_id);
    TEXTS(tip_desc);
};
