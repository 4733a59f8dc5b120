#pragma once

#include "app/Language.h"

namespace texts {

struct League {
    struct Bands {
        COLUMNS;
        FORMATS(1, fixed);
        FORMATS(2, range);
    };

    COLUMNS;
    TEXTS(add_own_alert, league_desc, not_make_menu, not_open_league, not_open_service, not_select_menu);
    FORMATS(1, material_overdue, not_open_ct_level, rank_front, sure_take_off, taken_off);
    GROUP(Bands, rank_reward_title);
    GROUP(Bands, star_reward_title);
};

struct Rank {
    COLUMNS;
    TEXTS(not_down_str, not_on_str, not_up_str, on_rank_down, on_rank_up);
    FORMATS(2, season_end);
    FORMATS(1, down_need_str, on_need_str, on_rank_grade);
    GROUP(Numbered<Format<1>>, up_need_str);  // popularity, share of the ranking
};

}  // namespace texts
