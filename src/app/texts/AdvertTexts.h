#pragma once

#include "app/Language.h"

namespace texts {

struct Adverts {
    COLUMNS;
    TEXTS(ad_assist_success, ad_buy_success, ad_coin_pink_diamond, ad_idle, default_ad_context, not_ad_coin_pay,
          not_join_group);
    FORMATS(1, ad_bid_stands, ad_buy_title, ad_sub_rank_rank, ad_sub_rank_self_score);
    FORMATS(2, buy_time_ad);
    FORMATS(4, ad_sub_rank_title_time);
};

}  // namespace texts
