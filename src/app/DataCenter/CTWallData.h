#pragma once

#include "app/Shared.h"

// The walls of the restaurant. Not there yet.
class CTWallDataModule {};
inline Shared<CTWallDataModule> CTWallData;
