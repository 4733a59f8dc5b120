#pragma once

#include "app/Language.h"

namespace texts {

struct Activities {
    struct AssignChapter {
        COLUMNS;
        TEXTS(over_title_chapter, warn_same_chapter);
        FORMATS(1, set_chapter);
    };
    struct Chapter {
        COLUMNS;
        FORMATS(1, arrive_ct_level, isAct_Open_chapter, not_chapter_table);
    };
    struct Period {
        COLUMNS;
        FORMATS(2, month_day);
    };
    struct PropExchange {
        COLUMNS;
        TEXTS(exchange_not_num);
        FORMATS(1, exchange_times);
    };
    struct Public {
        COLUMNS;
        TEXTS(get_reward_again, not_pay_toTime);
    };
    struct Share {
        COLUMNS;
        TEXTS(share_max_num);
    };
    struct SpecialOffer {
        COLUMNS;
        FORMATS(1, offer_discount);
    };
    struct Specials {
        COLUMNS;
        TEXTS(buy_max_num, buy_not_OnTime);
    };
    struct TotalConsume {
        COLUMNS;
        TEXTS(consume_total_title, go_to_persent_title);
    };
    struct TotalPay {
        COLUMNS;
        TEXTS(pay_total_title);
    };

    COLUMNS;
    TEXTS(file_download_fail, gift_code_err, rank_reward_desc, host_of_rebate, host_of_recruit, pack_is_over);
    FORMATS(1, rank_str);
    FORMATS(2, rank_str_str);
    LISTS(paysDesc);  // by the id of the tier
    GROUP(AssignChapter, activity_AssignChapter);
    GROUP(Chapter, activity_Chapter);
    GROUP(Period, activity_LimitMission);
    GROUP(Period, activity_MarketDiscount);
    GROUP(Period, activity_TimeRecruit);
    GROUP(PropExchange, activity_PropExchange);
    GROUP(Public, activity_Public);
    GROUP(Share, activity_Share);
    GROUP(SpecialOffer, activity_SpecialOffer);
    GROUP(Specials, activity_Specials);
    GROUP(TotalConsume, activity_TotalConsume);
    GROUP(TotalPay, activity_TotalPay);
};

}  // namespace texts
