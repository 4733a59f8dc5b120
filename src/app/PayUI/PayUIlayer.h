#pragma once

#include "app/Shared.h"

// The purchase screens. Nothing calls it yet.
class PayUIlayerModule {};
inline Shared<PayUIlayerModule> PayUIlayer;
