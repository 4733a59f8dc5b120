// Makes an icon look as if drawn with the rest of the game.
#pragma once

#include "Render.h"

// Returns the icon in warm shades, with an outline `line` pixels wide in `ink` and a small shadow. Both need a
// transparent margin around the icon.
Surface inked(Surface icon, double line, std::string_view ink);
