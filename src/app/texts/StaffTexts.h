#pragma once

#include "app/Language.h"

namespace texts {

struct Staff {
    COLUMNS;
    TEXTS(manage_not_leave, manage_not_menu, manage_not_staff, manager_not_change, need_one_cook, need_one_fuwu);
    TEXTS(need_one_manage, not_enough_cook, not_look_me_pet, on_was_job);
    FORMATS(1, is_put_cooker, is_put_fuwu, is_put_manager, opens_at_level, pet_out_team);
    FORMATS(2, appointment);
};

}  // namespace texts
