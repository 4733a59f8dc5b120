#pragma once

#include "app/ScreenLayer.h"

namespace pets {
struct UniqueSkill;
}

// The three skills that only this pet can learn, once it likes the player enough.
class PetAloneSkillLayer : public ScreenLayer {
public:
    explicit PetAloneSkillLayer(int pet_id);

private:
    void updateAloneSkill();
    void showSlot(int pos, const pets::UniqueSkill& skill);
    void learn(int pos, const pets::UniqueSkill& skill) const;

    const int pet_id;
};
