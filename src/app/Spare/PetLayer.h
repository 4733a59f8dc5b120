#pragma once

#include <string>

#include "app/ScreenLayer.h"
#include "engine/animation/Skeleton.h"

// Tries out how a pet's portrait passes from one expression to the next.
class PetLayer : public ScreenLayer {
public:
    explicit PetLayer(int pet_id = 6001);

private:
    void express(const std::string& next);

    engine::Ref<engine::Skeleton> portrait;
    std::string expression = "normal";
};
