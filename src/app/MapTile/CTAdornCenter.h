#pragma once

#include "app/Shared.h"

// Where decorations are placed from. Nothing calls it yet.
class CTAdornCenterModule {};
inline Shared<CTAdornCenterModule> CTAdornCenter;
