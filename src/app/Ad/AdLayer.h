#pragma once

#include <map>

#include "app/ScreenLayer.h"

struct AdRow;

// The board with all adverts side by side: to buy, to share, and to see how long they still run.
class AdLayer : public ScreenLayer {
public:
    AdLayer();

private:
    void addCard(const AdRow& advert, double x);
    void showCards();
    void showCard(const LayoutMap& card, const AdRow& advert);
    void getAdSelfRank();
    void updateAdUI();

    std::map<int, LayoutMap> adCells;  // by advert
    int RANK_ID = 0;                   // the contest whose place was last asked for
};
