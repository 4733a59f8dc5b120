#pragma once

#include "app/Shared.h"

// A friend's running restaurant. Nothing calls it yet.
class FDSearchCenterModule {};
inline Shared<FDSearchCenterModule> FDSearchCenter;
