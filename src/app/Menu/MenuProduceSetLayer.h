#pragma once

#include "app/Menu/DevelopmentSelection.h"
#include "app/ScreenLayer.h"

// What came out of the pot: the score comes in row by row, the grade lands, and the player keeps the dish or not.
class MenuProduceSetLayer : public ScreenLayer {
public:
    explicit MenuProduceSetLayer(DevelopmentSelection selection);

    bool isRevealed() const { return revealed; }  // the buttons stand in their place
    void sureButtonEvent();                       // on to the slots

private:
    void showDetails();
    void updateLoadingBar(recipes::Progress progress);
    void giveupButtonEvent();

    // The reveal, in its order.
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
