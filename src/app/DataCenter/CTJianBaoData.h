#pragma once

#include "app/Shared.h"

// What the business report counts. Not there yet.
class CTJianBaoDataModule {};
inline Shared<CTJianBaoDataModule> CTJianBaoData;
