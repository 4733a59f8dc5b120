#pragma once

#include "app/LayoutMap.h"

// The rules of one grade: what it takes to rise, to stay and to fall, and what a week and a season bring.
class CTSelfRankLevel {
public:
    CTSelfRankLevel() = default;
    explicit CTSelfRankLevel(engine::Node& panel);

    // `rank` of `count` is the player's place on the board of this grade; 0 when it is not known.
    void show(int dan, int rank, int count);
    void UpdateSeasonMission() const;

private:
    LayoutMap map;
    int dan = 0;
};
