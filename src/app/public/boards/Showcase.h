#pragma once

#include <string>

#include "app/LayoutMap.h"

// How the pages stand that sell or give something. Each has a host (ActivityUI/Node_host), and hangs in a node whose
// origin is the middle of the screen.
namespace showcase {

// Where the rail of tabs begins: a long screen leaves room for its notch.
double railIndent();

enum class Top { plain, tabs, manyTabs };

// A board about the page's origin, 600 high, with title, prize and host beside it; on a tablet they look over it.
// It grows or shrinks into the room right of the rail.
void placeBoard(const LayoutMap& page, Top top = Top::plain);
// The same for a screen without a rail.
void placeWideBoard(const LayoutMap& page, double boardWidth, Top top);
// A page that is one picture. Its origin is the middle of its foot.
void placePoster(const LayoutMap& page);

void showHost(const LayoutMap& page, int model);
// What the player has of the page's currency. Over a board it takes the place of the prize.
void showCounter(const LayoutMap& page);
// Into the host's bubble. One who says nothing has none, and steps forward.
void say(const LayoutMap& page, const std::string& text);

}  // namespace showcase
