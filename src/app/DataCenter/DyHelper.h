#pragma once

#include <bit>

#include "app/Shared.h"
#include "engine/Geometry.h"

// The help screens, by their ids.
enum HELP_TYPE {
    PET_FAVOUR_HELP = 1,
    PET_SUMMON_HELP = 2,
    MAIN_HOME_HELP = 3,
    MENU_HELP = 4,
    FURNITURE_HELP = 5,
    SETTING_HELP = 6,
    PAY_HELP = 7,
    FRIEND_HELP = 8,
    RANK_HELP = 9,
    MANAGE_HELP = 10,
    RUN_HELP = 11,
    MARKET_HELP = 12,
    HELP_TYPE_LEN = 12,
};

// Which help screens have given their reward; each gives it once. Messages name a screen by its bit in the mask.
class DyHelperModule {
public:
    void setHelpReward(int mask) { helpReward = mask; }
    void setHelpRewardOfId(int help_id) { helpReward |= help_id; }
    void setHelpRewardOfType(int screen) { setHelpRewardOfId(getHelpIdOfType(screen)); }
    bool isClickOnIt(int screen) const { return helpReward & getHelpIdOfType(screen); }
    static constexpr int getHelpIdOfType(int screen) { return 1 << (screen - 1); }
    static constexpr int getHelpTypeOfId(int help_id) { return std::bit_width(unsigned(help_id)); }

    // Where screens put their help button, in their top bar.
    static constexpr engine::Vec2 TOP_NODE_POS{250, -39};
    // The pictures of a screen's pages; %s = the number of the page.
    static constexpr const char* imgName[HELP_TYPE_LEN + 1] = {"",
                                                               "pet_%s.png",
                                                               "summon_%s.png",
                                                               "main_%s.png",
                                                               "menu_%s.png",
                                                               "furnitureshop_%s.png",
                                                               "furnitureset_%s.png",
                                                               "pay_%s.png",
                                                               "friend_%s.png",
                                                               "rank_%s.png",
                                                               "management_%s.png",
                                                               "chapter_%s.png",
                                                               "market_%s.png"};

private:
    int helpReward = 0;
};
inline Shared<DyHelperModule> DyHelper;
