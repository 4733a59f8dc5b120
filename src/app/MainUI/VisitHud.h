#pragma once

#include <functional>

#include "app/LayoutMap.h"

// The controls while the player looks at a friend's restaurant.
class VisitHud {
public:
    // `goHome` ends the visit, `showFriends` raises the list from which another friend can be visited.
    VisitHud(const LayoutMap& map, std::function<void()> goHome, std::function<void()> showFriends);

    void show(bool visible);
    // Shows the button for the list of friends again, after the list has closed.
    void restoreButtons();
    // Updates the button for today's friend point. If the host is no longer a friend, hides what only friends can use.
    void refreshFriendship();

private:
    void bindToggles();
    void refresh();

    LayoutMap map;
};
