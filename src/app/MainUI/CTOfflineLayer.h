#pragma once

#include "app/ScreenLayer.h"

// Welcomes the player back with what the restaurant earned while he was away. He already has it, except for gold beyond
// the purse's limit, which is in the mailbox.
class CTOfflineLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 200;

    CTOfflineLayer(std::int64_t gold, std::int64_t scene_exp, std::int64_t player_exp);

private:
    void initModel();
    void initRank();
};
