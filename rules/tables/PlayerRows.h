#pragma once

#include "rules/tables/Columns.h"

// The player's level and name, missions, sign-ins and the league.

struct PlayerLevelRow {
    COLUMNS;
    NUMBERS(player_level, player_exp, gold_limit);
};

struct PlayerNameRow {
    COLUMNS;
    NUMBERS(config_id);
    TEXTS(name1, name2, name3);
};

struct MissionRow {
    COLUMNS;
    NUMBERS(mission_id);
    NUMBERS(mission_type);  // a Mission_Type
    NUMBERS(limit_time, res_level, player_level, pre_id);
    NUMBERS(type_id, param1, param2);  // the condition
    NUMBERS(goto_);                    // "goto": the screen its jump button opens, 0 for no button
    NUMBERS(reward_id);
    TEXTS(mission_desc);
    NUMBERS(visiable1);
    NUMBERS(visiable2);  // 1: stays listed after the claim
    NUMBERS(group_id);
    TEXTS(group_name);
};

struct SignInRow {
    COLUMNS;
    NUMBERS(sign_id, day, reward_type, reward_id, number);
};

// The calendar of a year; day 1 is the first of January.
struct SignRow {
    COLUMNS;
    NUMBERS(sign_id, day, reward_type, reward_id, number, full_reward);
};

struct ThemeLeagueRow {
    COLUMNS;
    NUMBERS(theme_id);
    TEXTS(theme_name);
    NUMBERS(open_day1, open_day2);
    NUMBERS(theme_menu1, theme_menu2, theme_menu3, theme_menu4, theme_menu5);
    NUMBERS(sour_min, sour_max, sour_add, sweet_min, sweet_max, sweet_add, spicy_min, spicy_max, spicy_add);
    NUMBERS(sault_min, sault_max, sault_add, fresh_min, fresh_max, fresh_add);
    NUMBERS(cuisine, cuisine_add, theme_menu1_add);  // the judges of the Japan edition look at these, not at the tastes
};

struct LeagueRewardRow {
    COLUMNS;
    NUMBERS(config_id, star_min, star_max, rank_min, rank_max);
    TEXTS(title, mail_word);
    NUMBERS(reward_id);
};

struct LeagueRankRow {
    COLUMNS;
    NUMBERS(grade_id, grade_icon);
    TEXTS(grade_name);
    NUMBERS(if_jump, popularity_need);
    NUMBERS(promote_effect, demote_effect);  // percent of the board; 100 and more switch the condition off
    NUMBERS(grade_reward);
};
