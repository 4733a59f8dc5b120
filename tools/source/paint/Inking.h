// Makes an icon look as if drawn with the rest of the game.
#pragma once

#include "Render.h"

// The icon in warm shades, with an outline `line` pixels wide in `ink` and a small shadow. Both need clear room around
// what the icon shows.
Surface inked(Surface icon, double line, std::string_view ink);
