#pragma once

#include "app/Language.h"

namespace texts {

struct Information {
    COLUMNS;
    TEXTS(change_name, head_change, head_useing, is_switch_account, not_have_head, switch_account, use_head_overdue);
    TEXTS(useing_always);
    FORMATS(1, consume_diamond_change_name, player_id);
};

struct Mail {
    COLUMNS;
    TEXTS(last_day);
    FORMATS(1, remian_days, to_mail);
};

struct Role {
    COLUMNS;
    TEXTS(change_headui_success, change_name_success, head_always_have, head_not_unlock, judge_not, msg_change_account);
    TEXTS(please_choose_headui, please_input_name, same_name, success, titile_change_account);
};

struct Settings {
    struct Items {
        COLUMNS;
        TEXTS(music, sound, push_lunch, push_super);
    };

    COLUMNS;
    GROUP(Items, item_name);
};

}  // namespace texts
