#pragma once

#include "app/Language.h"

namespace texts {

struct Bag {
    COLUMNS;
    TEXTS(not_select_item);
};

struct Notice {
    COLUMNS;
    TEXTS(title, content_desc);
};

struct MarketNotices {
    COLUMNS;
    GROUP(Numbered<Notice>, android_platform);  // the desktop's, too
    GROUP(Numbered<Notice>, ios_platform);
};

struct Pay {
    COLUMNS;
    TEXTS(frist_pay_hint, still_on_its_way, not_decided_yet, is_goto_pay, pay_fail, tourist_pay_title, no_answer,
          unreadable_answer, test_is_free, test_doubles_first, test_doubles_by_mail);
    FORMATS(1, pay_success_hint, bonus_is_mailed);
};

struct PayKorea {
    COLUMNS;
    FORMATS(1, buy_times);
};

struct Presents {
    COLUMNS;
    TEXTS(already_sign, input_libao_code, max_reward_title, buy_question, first_pay_promise);
    FORMATS(1, sign_not_full_days);
    FORMATS(2, card_total);
    GROUP(Numbered<Format<1>>, persent_limitation_shop);  // by the kind of limit
};

struct VipStore {
    COLUMNS;
    TEXTS(not_open_vipstore);
};

}  // namespace texts
