#pragma once

#include "app/Language.h"

namespace texts {

struct KoreaOnly {
    struct Materials {
        COLUMNS;
        LISTS(effect_btn_font);
    };
    struct Recipes {
        COLUMNS;
        TEXTS(input_name_title);
    };
    struct Pay {
        COLUMNS;
        TEXTS(pay_content_desc);
    };

    COLUMNS;
    TEXTS(no_store_login, bind_no_room, bound_elsewhere);
    GROUP(Materials, material_exites_ui);
    GROUP(Recipes, menuui);
    GROUP(Pay, payui);
};

}  // namespace texts
