#pragma once

#include "app/Shared.h"

// The ring around a selected decoration. Nothing calls it yet.
class CTChangeCircleModule {};
inline Shared<CTChangeCircleModule> CTChangeCircle;
