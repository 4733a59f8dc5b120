#pragma once

#include "app/Language.h"

namespace texts {

struct Guide {
    COLUMNS;
    TEXTS(guide_fail);  // the guide's value follows
};

}  // namespace texts
