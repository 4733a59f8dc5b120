#pragma once

#include "app/Language.h"

namespace texts {

struct Friends {
    COLUMNS;
    TEXTS(add_need_material, add_need_material_alone, error_id_name, find_new_friend);
    TEXTS(friend_err_adorn, friend_max_num, friend_max_num_there, friend_not_open);
    TEXTS(get_friend_point, get_max_point, give_friend_material, give_friend_point, is_add_black, is_add_friend);
    TEXTS(is_friend_me, is_not_remove_black, is_on_friend_home, is_remove_friend, MenuTimeOut, need_remove_firend);
    TEXTS(new_friend_add, not_add_self, not_find_black, not_find_friend, not_friend_verify, not_get_point);
    TEXTS(not_seed_friend, on_black_list_me, on_black_list_you, oneMenuBuyOne, seed_max_point, send_add_success);
    TEXTS(send_add_to, text_nil);
    FORMATS(1, host_left, MenuTimeOut_JP, refresh_in, sure_sell_there);
};

}  // namespace texts
