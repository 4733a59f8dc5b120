#pragma once

#include "app/ScreenLayer.h"

// Celebrates that the restaurant has grown.
class ResLevelUpLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 19;  // on the main screen: over stories, under other screens

    explicit ResLevelUpLayer(int level);
};
