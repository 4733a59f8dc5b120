#pragma once

#include <string>

#include "app/LayoutMap.h"

// Arranges the pages that sell or give something. Each page has a host (ActivityUI/Node_host), and is added to a node
// whose origin is the middle of the screen.
namespace showcase {

// Returns where the column of tabs at the left edge begins: a long screen leaves room for its notch.
double railIndent();

enum class Top { plain, tabs, manyTabs };

// Places a board, 600 high and centred on the page's origin, with title, prize and host beside it; on a tablet they are
// above it. The page grows or shrinks to fit the room to the right of the tabs.
void placeBoard(const LayoutMap& page, Top top = Top::plain);
// Like placeBoard(), for a screen without the column of tabs.
void placeWideBoard(const LayoutMap& page, double boardWidth, Top top);
// Places a page that is a single picture. Its origin is the middle of its lower edge.
void placePoster(const LayoutMap& page);

void showHost(const LayoutMap& page, int model);
// Shows how much the player has of the page's currency. If the counter is above the board, it replaces the prize.
void showCounter(const LayoutMap& page);
// Puts a text into the host's speech bubble. Without a text there is no bubble, and the host steps forward.
void say(const LayoutMap& page, const std::string& text);

}  // namespace showcase
