#pragma once

#include "app/Shared.h"

// Purchases. Not there yet.
class DyPayModule {};
inline Shared<DyPayModule> DyPay;
