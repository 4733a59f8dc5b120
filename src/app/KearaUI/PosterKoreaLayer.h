#pragma once

#include "app/ScreenLayer.h"

// The poster that greets a player of the Korea edition, who may hide it for the rest of the day.
class PosterKoreaLayer : public ScreenLayer {
public:
    PosterKoreaLayer();

private:
    void showTick();
};
