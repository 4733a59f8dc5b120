#pragma once

#include "app/Shared.h"

// Boards and grades. Not there yet.
class CTRankDataModule {};
inline Shared<CTRankDataModule> CTRankData;
