#pragma once

#include "app/Language.h"

namespace texts {

struct Errors {
    COLUMNS;
    TEXTS(msg_reconnect_failed, title_reconnect_failed);
};

struct GoldQuestion {
    COLUMNS;
    TEXTS(check_open_str, no_btn_name, yes_btn_name);
};

struct GuildWar {
    COLUMNS;
    TEXTS(fort_world, ghost_name);
    FORMATS(1, ghost_war_report_fail, ghost_war_report_win, war_report_fail, war_report_win);
    FORMATS(4, skill_repot);
};

struct Tips {
    COLUMNS;
    FORMATS(1, reward_num_str);  // a number, or its digits in groups
    LISTS(tip_nums_type);        // the unit after the number, by Reward_Type
};

}  // namespace texts
