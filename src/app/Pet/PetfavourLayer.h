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

// Feeds a pet its treats. A tap gives one treat. A held finger counts treats off one after another, and shows how far
// they will raise the pet's favour.
class PetfavourLayer : public ScreenLayer {
public:
    explicit PetfavourLayer(int pet_id);

    void dismiss() override;
    // For the tutorial: 1 returns the cell of the second treat, 2 feeds the pet from it.
    LayoutMap getGuideNeed(int type);

private:
    struct Press {
        const PropRow* treat;
        bool refused = false;
    };
    struct Cap {
        int level;
        const std::string& reached;  // what the player is told at this level
    };

    void bindCell(const LayoutMap& cell, const PropRow& treat);
    Cap cap() const;
    // The pet's favour, and the number of treats left, as if the server had already confirmed those that
    // Handout::given() counts.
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
    PetPortrait* portrait = nullptr;  // null in Japan, where the page itself shows the pet
    int oldLevel;
    bool speechless = false;  // after a leap of several levels
};

// Shows the level, and the bar with its two numbers. The bar is full at the last level.
void showFavourBar(const LayoutMap& map, std::string_view levelLabel, pets::Favour favour);
