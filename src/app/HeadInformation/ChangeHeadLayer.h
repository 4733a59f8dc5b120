#pragma once

#include <map>

#include "app/ScreenLayer.h"

struct HeadRow;

// Every head icon of the game: which of them the player owns and for how long, and how to get the others.
class ChangeHeadLayer : public ScreenLayer {
public:
    ChangeHeadLayer();

private:
    void setHeadIconType();
    void setHeadIconCellData(int icon_id);
    void chooseHeadIcon(int icon_id);
    void initHeadUI();
    void showUseTime();
    void checkUseTimes();
    void restoreDefaultHeadId(int icon_id);
    void exchange();
    void wear(int icon_id);

    std::map<int, LayoutMap> headIconCells;  // by icon
    int chooseHeadId = 0;                    // the one whose details show
    int sentHeadId = 0;                      // the one that the server was asked for
};
