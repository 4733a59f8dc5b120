#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <map>

#include "app/Shared.h"

// What comes up by itself, as a new level or a guest's verdict, waits here. The main scene lets it up, one at a time,
// when the player stands before his own restaurant with nothing else open.
class AnnouncementsModule {
public:
    // When several wait, they come in this order.
    enum Kind {
        reopening,
        offlineEarnings,
        poster,
        restaurantLevel,
        playerLevel,
        nobodyServed,
        guestVerdict,
        businessReport
    };
    static constexpr std::int64_t always = std::numeric_limits<std::int32_t>::max();

    // In place of one of its kind that still waits. It is dropped when it has mattered for so many seconds.
    void add(Kind kind, std::function<void()> show, std::int64_t seconds = always);
    // Behind those of its kind that wait.
    void lineUp(Kind kind, std::function<void()> show) { waiting.emplace(kind, Announcement{std::move(show), always}); }
    void drop(Kind kind) { waiting.erase(kind); }
    bool waits(Kind kind) const { return waiting.contains(kind); }
    // False when none waits.
    bool showNext();

private:
    struct Announcement {
        std::function<void()> show;
        std::int64_t until;
    };
    std::multimap<Kind, Announcement> waiting;
};
inline Shared<AnnouncementsModule> Announcements;
