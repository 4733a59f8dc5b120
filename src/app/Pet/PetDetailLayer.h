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

// The page of one of the player's pets, with its values and skills and a life-size portrait that reacts to stroking. A
// swipe leads to the next pet of the list.
class PetDetailLayer : public ScreenLayer {
public:
    // `petIds`: the pets that a swipe leads through; if empty, all the player's pets.
    explicit PetDetailLayer(int pet_id, std::vector<int> petIds = {}, bool isGuide = false);

    enum PanelType { DETAIL = 1, SKIN };
    void switchLayer(PanelType type);

    // For the tutorial: 1 and 2 return where the ears and the face are on the screen; any other `type` strokes the
    // ears.
    std::optional<engine::Rect> getGuideNeed(int type = 0);
    // Opens the window for feeding the pet. Returns false if the pet's level is already too high for the tutorial's
    // lesson.
    bool openFavourForGuide();

    void openFavour();
    // Opens a window that has a portrait of the pet, too. The page hides its own portrait meanwhile.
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
    void showGrowth();
    void showBreak();
    void initSkillUI();
    void updateSkillData(const LayoutMap& cell, int slot, const PetSkill* skill);

    void addSkinPanel();
    void bindArrows(const LayoutMap& panel);
    void slide(const LayoutMap& panel, bool out);

    // Shows the pet in a skin that the player tries on, or in the one that it wears if `skin_id` is 0.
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
    engine::ActionRunner::Handle rest = engine::ActionRunner::none;  // the pause after a reaction
    engine::ActionRunner::Handle nextStory = engine::ActionRunner::none;
    engine::Weak<Node> news;  // the announcement of new skills, while it shows
    bool resting = false, stroking = false, turning = false;
    bool described = false;  // the held skill's description has been shown
};
