#pragma once

#include "app/Shared.h"

// The player's own grade. The boards aren't kept here: each screen requests what it shows.
class CTRankDataModule {
public:
    static constexpr int MAX_UPDATE_DAN = 5;  // the highest grade to which Japan's ranking switches while it is open

    int selfDan = 1;  // row of st_league_rank
};
inline Shared<CTRankDataModule> CTRankData;
