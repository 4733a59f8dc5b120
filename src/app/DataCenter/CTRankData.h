#pragma once

#include "app/Shared.h"

// The player's own grade. Boards are not kept: each screen asks for what it shows.
class CTRankDataModule {
public:
    static constexpr int MAX_UPDATE_DAN = 5;  // up to which Japan's open ranking follows a change

    int selfDan = 1;  // row of st_league_rank
};
inline Shared<CTRankDataModule> CTRankData;
