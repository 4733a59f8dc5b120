#pragma once

#include "app/Language.h"

namespace texts {

struct Missions {
    COLUMNS;
    TEXTS(guests_ask, max_receive_line_mission);
    FORMATS(1, line_mission_receive_nums);
};

}  // namespace texts
