#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <map>

#include "app/Shared.h"

// Popups that open by themselves, like a new level or a guest's verdict, wait here. The main scene shows them one at a
// time, when the player has his own restaurant before him and nothing else is open.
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

    // Adds an announcement. It replaces any of the same kind that is waiting. After `seconds`, it no longer matters and
    // is dropped.
    void add(Kind kind, std::function<void()> show, std::int64_t seconds = always);
    // Adds an announcement behind those of its kind that are waiting.
    void lineUp(Kind kind, std::function<void()> show) { waiting.emplace(kind, Announcement{std::move(show), always}); }
    void drop(Kind kind) { waiting.erase(kind); }
    bool waits(Kind kind) const { return waiting.contains(kind); }
    // Shows the next announcement. Returns false if none is waiting.
    bool showNext();

private:
    struct Announcement {
        std::function<void()> show;
        std::int64_t until;
    };
    std::multimap<Kind, Announcement> waiting;
};
inline Shared<AnnouncementsModule> Announcements;
