#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Language.h"
#include "app/ScreenLayer.h"
#include "app/public/Handout.h"
#include "rules/formulas/Pets.h"

struct PropRow;

class PetPortrait;

// Feeds a pet its treats. A tap gives one, a finger that is held counts off one after another, and shows how far they
// will take the pet.
class PetfavourLayer : public ScreenLayer {
public:
    explicit PetfavourLayer(int pet_id);

    void dismiss() override;
    // For the tutorial: 1 answers the cell of the second treat, 2 feeds the pet from it.
    LayoutMap getGuideNeed(int type);

private:
    struct Press {
        const PropRow* treat;
        bool refused = false;
    };
    struct Cap {
        int level;
        const std::string& reached;  // what the player is told
    };

    void bindCell(const LayoutMap& cell, const PropRow& treat);
    Cap cap() const;
    // With what is under way.
    pets::Favour favour(Handout::Which which) const;
    std::int64_t left(const PropRow& treat, Handout::Which which) const;
    bool isGrown() const { return favour(Handout::all).level >= cap().level; }

    void initfavourUI();
    void updatefavourLevel(std::string_view box, int level);

    void tapped(const PropRow& treat);
    void countOff(const PropRow& treat);
    void pressChanged(const PropRow& treat, const engine::TouchEvent& event);
    void sell(const PropRow& treat, const texts::Format<1>& restaurantTooLow, const texts::Format<1>& playerTooLow);

    void petUpdateExp();
    void setAudioPlaySound(int oldLevel, int newLevel);

    const int petId;
    std::vector<const PropRow*> treats;
    std::vector<LayoutMap> propCells;
    std::optional<Press> press;
    Handout meal;
    PetPortrait* portrait = nullptr;  // in Japan the page itself shows the pet
    int oldLevel;
    bool speechless = false;  // after a leap of several levels
};

// The level, and the bar with its two numbers, which is full at the last level.
void showFavourBar(const LayoutMap& map, std::string_view levelLabel, pets::Favour favour);
