#pragma once

#include "app/Shared.h"

// The ring around a member of the staff. Nothing calls it yet.
class CTPersonCircleModule {};
inline Shared<CTPersonCircleModule> CTPersonCircle;
