#pragma once

#include "app/Language.h"

namespace texts {

struct Chapters {
    COLUMNS;
    TEXTS(guke_find_time, guke_have_gold, guke_num, open_is_ok);
    FORMATS(1, feast_is_over, is_Onchapter_open, open_people_time, open_people_exactly);
    FORMATS(2, open_people);
    FORMATS(4, get_fresh_tips, get_la_tips, get_suan_tips, get_tian_tips, get_xian_tips);  // from, to, bonus, "%"
};

// Texts for the log only.
struct Simulation {
    COLUMNS;
    TEXTS(eat_error);
    FORMATS(1, customer_join_agin, customer_join_chair_agin, eat_error_title, invoicing_error, join_ct_error);
    FORMATS(2, customer_loss);  // the party, the customer
};

struct Map {
    COLUMNS;
    TEXTS(loading_map);
    FORMATS(2, loading_progress);
};

struct VipCustomers {
    COLUMNS;
    TEXTS(check_open_str, vip_gukeTime_1h, vip_gukeTime_5min, vip_has_got_first_reward);
};

}  // namespace texts
