#pragma once

#include "app/Menu/DevelopmentSelection.h"
#include "app/ScreenLayer.h"

// The result of cooking. It reveals the score row by row, and then the grade; after that the player keeps the dish or
// gives it up.
class MenuProduceSetLayer : public ScreenLayer {
public:
    explicit MenuProduceSetLayer(DevelopmentSelection selection);

    bool isRevealed() const { return revealed; }  // the buttons are in their place
    void sureButtonEvent();                       // opens the slots, to save the dish

private:
    void showDetails();
    void updateLoadingBar(recipes::Progress progress);
    void giveupButtonEvent();

    // The steps of the reveal, in order.
    void showDish();
    void revealRow(std::size_t row);
    void rollTotal(std::size_t row);
    void stampGrade();
    void playVerdict() const;
    void clearRow(std::size_t row);
    void slidePanels();
    void celebrate();
    void playLevelUp();

    const DevelopmentSelection selection;
    const DishPreview preview;
    engine::Vec2 dishHome, panelHome;
    bool revealed = false;
};
