#pragma once

#include <vector>

#include "app/Define.h"
#include "app/ScreenLayer.h"

struct PetSkinRow;

// Reveals a pet or a skin that the player has just gained. A rare pet may first pretend to be a less rare one.
class PetShowLayer : public ScreenLayer {
public:
    using Result = DefineModule::SummonResult;

    explicit PetShowLayer(int pet_id, bool owned = false, int skin_id = 0);
    // Shows the results of a recruitment one after another, and then all of them side by side.
    static void showDraw(std::vector<Result> results);

private:
    static void showNext(std::vector<Result> results, bool skippable);
    void followedBy(std::vector<Result> rest, bool skippable);
    void leave();

    void showPet();
    void playTimeline();
    void playStage(int quality, int choose);
    void flash();
    void ShowIsNew();
    void showBreakOrPrice();
    void playSound() const;

    const Result shown;
    const int quality;
    const PetSkinRow* const skin;
    std::function<void()> goOn;
};
