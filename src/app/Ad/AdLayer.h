#pragma once

#include <string>

#include "app/ScreenLayer.h"

struct AdRow;

// Shows all adverts side by side. The player buys and shares them here, and sees how long they still run.
class AdLayer : public ScreenLayer {
public:
    AdLayer();

private:
    // On a tablet the board is higher, with larger pictures.
    bool isTall() const;
    std::string picture(const std::string& name) const;
    void stretch(const LayoutMap& card) const;
    void showOffer(const LayoutMap& card, const AdRow& advert);
    void showCards();
    void showProgress(const LayoutMap& card, const AdRow& advert);
    void getAdSelfRank();
    void updateAdUI();

    int RANK_ID = 0;  // the contest for which the player's rank was last requested
};
