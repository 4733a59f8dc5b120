#pragma once

#include "app/DataCenter/MenuData.h"
#include "app/ScreenLayer.h"

struct ThemeLeagueRow;

// The cooking league of the day: the theme, five slots for dishes, and the button that sends them to the judges.
class LeagueLayer : public ScreenLayer {
public:
    explicit LeagueLayer(const ThemeLeagueRow& theme);

    // Puts a dish into the slot `pos`. Slots count from 1.
    void place(const FoodData& dish, int pos);

private:
    void showTheme(const ThemeLeagueRow& today);
    void followDay();
    void initUI();
    void scoreRanking();

    LayoutMap slot(int pos) const;
    void showSlot(int pos);
    void slotChanged(int pos);
    void pickDish(int pos);
    void japanPickDish(int pos);

    bool takeOffOverdue();
    void submit();
    void updateThemeLeagueSubmit();

    const ThemeLeagueRow* theme = nullptr;
};
