#pragma once

#include "app/DataCenter/AdornNode.h"

namespace engine {
class Widget;
}

// What the classes of decorations share: taps that select them, and the arrow that offers an upgrade. Only furniture on
// the floor and the door have the arrow.

// Makes a tap on `target` select the decoration, while the player arranges the restaurant. A finger on `target` can
// still drag the map.
void selectOnTap(AdornNode& adorn, engine::Widget& target);
// Selects the decoration, unless it hangs on a front wall that is hidden.
void openRing(AdornNode& adorn);
// Shows or hides the arrow that says that the decoration can be upgraded. A tap on it opens the ring.
void setUpLevelTip(AdornNode& adorn, bool shown, engine::Vec2 place);
// Shows or hides the upgrade arrows of all decorations: between the buttons of a ring they would only be in the way.
void showUpLevelTips(bool shown);
