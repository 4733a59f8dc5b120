#pragma once

#include "app/DataCenter/AdornNode.h"

namespace engine {
class Widget;
}

// What a finger can do with any kind of decoration.

// Tapped while the player arranges the restaurant, it is selected; the map can be dragged by it all the same.
void selectOnTap(AdornNode& adorn, engine::Widget& target);
// Selects it, unless it hangs on a front wall that is hidden.
void openRing(AdornNode& adorn);
// The arrow that says it can be raised; a tap on it opens the ring.
void setUpLevelTip(AdornNode& adorn, bool shown, engine::Vec2 place);
// All of these arrows: between the buttons of a ring they are only in the way.
void showUpLevelTips(bool shown);
