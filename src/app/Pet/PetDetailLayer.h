#pragma once

#include <optional>
#include <vector>

#include "app/Pet/PetPortrait.h"
#include "app/ScreenLayer.h"

class PetSubSkinLayer;
struct NewSkills;
struct OwnPet;
struct PetRow;
struct PetSkill;

// One of the player's pets as large as life, with all that it is and can do. It likes to be stroked. A swipe leads to
// the next pet of the list.
class PetDetailLayer : public ScreenLayer {
public:
    // Without a list: all pets of the player.
    explicit PetDetailLayer(int pet_id, std::vector<int> petIds = {}, bool isGuide = false);

    enum PanelType { DETAIL = 1, SKIN };
    void switchLayer(PanelType type);

    // For the tutorial: 1 and 2 answer where ear and face are on the screen; anything else strokes the ear.
    std::optional<engine::Rect> getGuideNeed(int type = 0);
    // False when the pet has grown beyond that lesson.
    bool openFavourForGuide();

    void openFavour();
    // For a window beside which the pet stands: meanwhile it is gone from the page.
    void showWindow(const engine::Ref<Node>& window);

private:
    void place();
    void bindControls();
    void listen();

    const OwnPet& pet() const;
    const PetRow& row() const;
    void showPet(int pet_id, double from = 0);
    void announce(const NewSkills& opened);
    void joinStory(double wait = 0);
    void tellStory();
    void initPetUI();
    void showBreak();
    void initSkillUI();
    void updateSkillData(const LayoutMap& cell, int slot, const PetSkill* skill);

    void addSkinPanel();
    void bindArrows(const LayoutMap& panel);
    void slide(const LayoutMap& panel, bool out);

    // In the skin that it wears, unless another is tried on.
    void updateModel(double from = 0, int skin_id = 0);
    void touched(const engine::TouchEvent& event);
    void stroke(PetPortrait::Position position);
    void updatePetDesc(std::string_view words);
    void swiped(double way);

    int petId = 0;
    const std::vector<int> petIds;
    std::vector<LayoutMap> skillCells;
    PetSubSkinLayer* skinLayer = nullptr;
    engine::Vec2 rightHome, bottomHome, fetchHome;

    engine::Ref<PetPortrait> model;
    engine::ActionRunner::Handle rest = engine::ActionRunner::none;  // after a reaction
    engine::ActionRunner::Handle nextStory = engine::ActionRunner::none;
    engine::Weak<Node> news;  // of skills, while it shows
    bool resting = false, stroking = false, turning = false;
    bool described = false;  // the skill under the finger
};
