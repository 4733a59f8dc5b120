#pragma once

#include "app/Shared.h"

// The camera over the restaurant map. Nothing calls it yet.
class MainMapListenerModule {};
inline Shared<MainMapListenerModule> MainMapListener;
