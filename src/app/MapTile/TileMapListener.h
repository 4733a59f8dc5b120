#pragma once

#include "app/Shared.h"

// Touches on the restaurant map: which cell lies under a finger, and what is selected. Nothing calls it yet.
class TileMapListenerModule {};
inline Shared<TileMapListenerModule> TileMapListener;
