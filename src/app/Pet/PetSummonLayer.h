#pragma once

#include <vector>

#include "app/ScreenLayer.h"
#include "app/public/money/Price.h"
#include "engine/animation/Skeleton.h"

struct SummonRow;

// Where new pets are recruited for tickets, one or ten at a time. Each pool has a page.
class PetSummonLayer : public ScreenLayer {
public:
    PetSummonLayer();

    void dismiss() override;

private:
    void bindControls();
    void listen();

    void initPageView();
    engine::Vec2 dotOf(int page) const;
    void initLeftCheckBox();
    void scrollToPageOfIndex(int index);
    void showRates();
    void showFavoured();

    const SummonRow* pool() const;  // the first row of the shown pool, which holds the price; null if no pool is open
    Price tickets(int count) const;
    void UpdataZhaoPinView();
    void askFor(int count, const std::string& question);
    // `favoured`: the pets whose chances were raised when the player was asked.
    void SummonBtnCallFunc(int count, const std::vector<int>& favoured) const;

    void UpdataSummonInfoView();

    std::vector<int> pageIds;
    int showPageIndex = 0;
    engine::Ref<engine::Skeleton> SummonSmall;  // the figure that calls the new pets; null if its files are missing
};
