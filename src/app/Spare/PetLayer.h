#pragma once

#include <string>

#include "app/ScreenLayer.h"
#include "engine/animation/Skeleton.h"

// A screen to try out how a pet's portrait changes from one expression to another.
class PetLayer : public ScreenLayer {
public:
    explicit PetLayer(int pet_id = 6001);

private:
    void express(const std::string& next);

    engine::Ref<engine::Skeleton> portrait;
    std::string expression = "normal";
};
