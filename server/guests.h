#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "scene.pb.h"

struct Experience {
    int player = 0, restaurant = 0;
};
Experience experienceOfGuest(const wire::SGetMainSceneInfo& restaurant);

// One guest, from the arrival until others have come and paid after him, or the restaurant closes.
struct Guest {
    std::int64_t arrived = 0;
    int menu_id = 0, gird_id = 0;
    int price = 0;                // no more than the wallet holds
    bool is_poor = false;         // what he came for costs more than that
    std::array<int, 4> wishes{};  // colour, smell, taste and quantity of the dish
    bool is_vip = false;
    bool paid = false;
    wire::CustomerReply payment{};  // once paid
};

// The business of a session: Visit::passing<Guests>().
struct Guests {
    bool open = false;
    std::int64_t next_team = 0;   // when it comes
    std::int64_t touched_at = 0;  // the owner has touched the screen
    double seconds_owed = 0;      // less than one, by which it comes too early
    double tempted = 0;           // the share of a team that the next one is ahead of coming in
    std::int64_t next_mood = 0;   // when the staff's loyalty changes
    std::int64_t next_vip = 0;    // at the earliest
    std::int64_t last_vip = 0;    // when he came
    int last_id = 0;
    std::map<int, Guest> known;

    void setOpen(bool business, std::int64_t now);
    bool isDue(std::int64_t now) const { return open && (now >= next_team || now >= next_mood); }
};
