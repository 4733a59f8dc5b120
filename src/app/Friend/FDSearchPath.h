#pragma once

#include "app/Shared.h"

// The walks in a friend's restaurant. Nothing calls it yet.
class FDSearchPathModule {};
inline Shared<FDSearchPathModule> FDSearchPath;
