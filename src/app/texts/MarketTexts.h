#pragma once

#include "app/Language.h"

namespace texts {

struct Market {
    COLUMNS;
    TEXTS(exists_material, goods_changed);
    FORMATS(1, lime_day, not_prop_title, refresh_title);
    FORMATS(2, is_buy_goods);
};

}  // namespace texts
