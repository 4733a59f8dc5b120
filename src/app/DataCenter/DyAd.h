#pragma once

#include "app/Shared.h"

// Adverts. Not there yet.
class DyAdModule {};
inline Shared<DyAdModule> DyAd;
