#pragma once

#include "app/Language.h"

namespace texts {

struct MainScreen {
    COLUMNS;
    TEXTS(customer_state_change_fail);  // the result code and the customer's id are appended
    TEXTS(share_on_phone, news_top_level);
    FORMATS(1, customer_state_code_fail);
    FORMATS(1, news_popularity, news_rating);
    FORMATS(2, news_level);
};

}  // namespace texts
