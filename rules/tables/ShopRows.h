#pragma once

#include "rules/tables/Columns.h"

// What can be bought, for which currency, and what activities pay.

struct ShopRow {
    COLUMNS;
    NUMBERS(shop_id, res_level, player_level, goods_id);
    NUMBERS(item_type, item_id);
    NUMBERS(item_number);  // in the markets: usable seconds, -1 for ever
    NUMBERS(price_type, price, weight, necessary, special, times, visual, shop_update);
};

// A gift pack. `shop_id` also stands for the currency: see shops::currencyOf().
struct MallRow {
    COLUMNS;
    NUMBERS(shop_id, res_level, player_level, gift_id, gift_icon_id);
    TEXTS(gift_name);
    NUMBERS(price);
    NUMBERS(item_type1, item_id1, item_number1, item_type2, item_id2, item_number2, item_type3, item_id3, item_number3);
    NUMBERS(item_type4, item_id4, item_number4, item_type5, item_id5, item_number5);
    NUMBERS(times_type, times);
    NUMBERS(dailyItem_type1, dailyItem_id1, dailyItem_num1);  // what a card gives each day, else 0
};

// A product bought with money.
struct PayRow {
    COLUMNS;
    NUMBERS(config_id, pay_type, base_diamond, add_diamond, first_add_diamond, reward_id, money);
    NUMBERS(special_month, special_item);
    TEXTS(name);
    NUMBERS(icon_id);
};

struct AdRow {
    COLUMNS;
    NUMBERS(config_id);
    NUMBERS(ad_type);  // 1 fixed, 2 by contest
    TEXTS(ad_name);
    NUMBERS(ad_icon);
    TEXTS(ad_desc);
    NUMBERS(ad_time, ad_effect, ad_value);
    NUMBERS(rank_value1, rank_value2, rank_value3, rank_value4, rank_value5, rank_value6, rank_value7);
    NUMBERS(prop_id, porp_num);
};

struct ActivityManageGameRow {
    COLUMNS;
    NUMBERS(config_id, rank_min, rank_max, reward_id);
    TEXTS(title, mail_word);
};

struct ActivityPayRow {
    COLUMNS;
    NUMBERS(config_id, diamond, reward_id);
};
