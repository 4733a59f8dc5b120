#pragma once

#include <vector>

#include "app/Activity/ActivityPage.h"

// Goods at a discount, on a strip of cards that follows the finger and comes to rest with one of them in the middle.
class ActivitySpecialOffer : public ActivityPage {
public:
    explicit ActivitySpecialOffer(int active_id);

private:
    void addCard(const ActivityFile::Goods& goods);
    void showRemaining();
    engine::Vec2 dotOf(int card) const;

    void follow(const engine::TouchEvent& event);
    void tapAt(engine::Vec2 point);
    void moveStrip(double to);
    void snap(double near);

    engine::ScrollView& view;
    std::vector<LayoutMap> offerCells;
    const engine::Vec2 dotRow;
    double offset = 0, offsetAtPress = 0;
    int centerIndex = 0;   // the card in the middle, from 0
    bool dragged = false;  // the current touch is not a tap
};

// Shows what an offer contains, with the button to buy it.
class SpecialspurchaseLayer : public ScreenLayer {
public:
    explicit SpecialspurchaseLayer(ActivityFile::Goods goods);

private:
    void showRemaining();
    void buy();

    const ActivityFile::Goods goods;
};
