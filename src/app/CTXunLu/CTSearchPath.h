#pragma once

#include "app/Shared.h"

// The walks of guests and staff. Nothing calls it yet.
class CTSearchPathModule {};
inline Shared<CTSearchPathModule> CTSearchPath;
