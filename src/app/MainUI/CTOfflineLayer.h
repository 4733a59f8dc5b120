#pragma once

#include "app/ScreenLayer.h"

// Welcomes the player back with what the restaurant earned meanwhile. He has got it already, but for the gold that did
// not fit into his purse.
class CTOfflineLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 200;

    CTOfflineLayer(std::int64_t gold, std::int64_t scene_exp, std::int64_t player_exp);

private:
    void initModel();
    void initRank();
};
