#pragma once

#include "app/Language.h"

namespace texts {

struct Guide {
    COLUMNS;
    TEXTS(guide_fail);  // the number of the tutorial's step is appended
};

}  // namespace texts
