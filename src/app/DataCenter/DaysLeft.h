#pragma once

#include <algorithm>

#include "app/public/ServerTime.h"
#include "rules/Days.h"

// A number of days left. It falls by one at each midnight, without a message from the server.
class DaysLeft {
public:
    DaysLeft() = default;
    DaysLeft(int left) : until(today() + left) {}
    operator int() const { return until ? std::max(until - today(), 0) : 0; }

private:
    static int today() { return days::dayOf(ServerTime->shiftedNow()); }

    int until = 0;
};
