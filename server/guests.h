#pragma once

#include <cstdint>
#include <map>

#include "scene.pb.h"

struct Visit;

// One guest, from the arrival until long after the visit.
struct Guest {
    std::int64_t arrived = 0;
    int menu_id = 0;
    int price = 0;
    int cost = 0;  // of the materials
    bool paid = false;
    wire::CustomerReply payment{};  // once paid
};

// The guests of an open restaurant. They are forgotten when it closes.
struct Guests {
    std::int64_t next_team = 0;  // when it comes
    std::int64_t next_mood = 0;  // when the staff's loyalty changes
    int last_id = 0;
    std::map<int, Guest> known;

    bool isDue(std::int64_t now) const { return now >= next_team || now >= next_mood; }
};

// What goes on in an open restaurant without a request: guests come, the staff is content or not.
void runRestaurant(Visit& visit);
