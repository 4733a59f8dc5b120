#pragma once

#include "app/Shared.h"

// Boards and grades. So far only the player's own grade.
class CTRankDataModule {
public:
    int selfDan = 0;  // 0 = none yet
};
inline Shared<CTRankDataModule> CTRankData;
