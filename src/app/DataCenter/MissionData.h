#pragma once

#include "app/Shared.h"

// Missions. Not there yet.
class MissionDataModule {};
inline Shared<MissionDataModule> MissionData;
