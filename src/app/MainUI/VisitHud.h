#pragma once

#include <functional>

#include "app/LayoutMap.h"

// The controls while the player looks at a friend's restaurant.
class VisitHud {
public:
    // `goHome` ends the visit, `showFriends` raises the list from which another friend can be visited.
    VisitHud(const LayoutMap& map, std::function<void()> goHome, std::function<void()> showFriends);

    void show(bool visible);
    // Again the way it was before the list of friends covered it.
    void restoreButtons();
    // Today's point; and for a host who is no friend any more, nothing but the ways out.
    void refreshFriendship();

private:
    void bindToggles();
    void refresh();

    LayoutMap map;
};
