#pragma once

#include "app/Shared.h"

// Builds the decoration of each kind. Nothing calls it yet.
class CTPropPathModule {};
inline Shared<CTPropPathModule> CTPropPath;
