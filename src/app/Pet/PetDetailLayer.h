#pragma once

#include <vector>

#include "app/Pet/PetPortrait.h"
#include "app/ScreenLayer.h"

struct OwnPet;
struct PetRow;
struct PetSkill;

// One of the player's pets as large as life, with all that it is and can do. It likes to be stroked. A swipe leads to
// the next pet of the list.
class PetDetailLayer : public ScreenLayer {
public:
    // Without a list: all pets of the player.
    explicit PetDetailLayer(int pet_id, std::vector<int> petIds = {});

private:
    void place();
    void bindControls();
    void listen();

    const OwnPet& pet() const;
    const PetRow& row() const;
    void showPet(int pet_id, double from = 0);
    void joinStory(double wait = 0);
    void tellStory();
    void initPetUI();
    void showFavour();
    void showBreak();
    void initSkillUI();
    void updateSkillData(const LayoutMap& cell, int slot, const PetSkill* skill);

    void slide(bool out);

    void updateModel(double from = 0);
    void touched(const engine::TouchEvent& event);
    void stroke(PetPortrait::Position position);
    void updatePetDesc(std::string_view words);
    void swiped(double way);

    int petId = 0;
    const std::vector<int> petIds;
    std::vector<LayoutMap> skillCells;
    engine::Vec2 rightHome, bottomHome, fetchHome;

    engine::Ref<PetPortrait> model;
    engine::ActionRunner::Handle rest = engine::ActionRunner::none;  // after a reaction
    engine::ActionRunner::Handle nextStory = engine::ActionRunner::none;
    bool resting = false, stroking = false, turning = false;
    bool described = false;  // the skill under the finger
};
