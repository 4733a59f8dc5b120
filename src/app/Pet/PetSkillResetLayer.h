#pragma once

#include "app/ScreenLayer.h"
#include "app/public/money/Price.h"

struct PetSkill;

// A pet's skills, of which the chosen one can be rolled again. Each time costs a little more.
class PetSkillResetLayer : public ScreenLayer {
public:
    PetSkillResetLayer(int pet_id, int gird_id);

private:
    void showSkills();
    void updateSkillCellData(const LayoutMap& row, const PetSkill& skill);
    std::optional<PetSkill> chosenSkill() const;
    std::optional<Price> price() const;  // of the chosen slot
    void updateSpend();
    void reroll();

    const int petId;
    int girdId;
};
