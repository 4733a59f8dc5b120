#pragma once

#include "app/Shared.h"

// Leads a new player through the first steps. Nothing calls it yet.
class CTGuideManageModule {};
inline Shared<CTGuideManageModule> CTGuideManage;
