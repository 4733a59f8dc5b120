#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/Bag/BagData.h"

// The data of a lottery for heroes, as its cards (LotteryCards.h) and ChooseLayer read it.
struct DyCall {
    using Costs = std::array<int, 4>;  // how many of each item in `propid`

    struct Hero {
        struct Skill {
            std::string icon, desc1;
        };
        struct Treasure {
            std::string icon, name, desc;
        };
        std::string name, icon;
        int fullcardstar = 0;
        std::array<std::optional<Skill>, 4> skills;
        Treasure baoju;
    };
    struct LimitedDraw {
        int hero_id = 0;
        Costs prop_number{};
    };
    struct Draw {
        Costs prop_number{};  // for a diamond draw, the first is the price in diamonds
        int take_number = 1;
        std::string info;
    };
    struct Day {
        std::string type;
        int item_id = 0;
    };

    std::map<int, Hero> st_hero;
    std::map<int, Draw> st_hero_lottery;  // 1, 2: one and ten draws for diamonds; 4 to 10: Monday's to Sunday's draw
    std::map<int, Day> rankWdy;           // by weekday: 1 is Monday, 7 is Sunday
    std::vector<LimitedDraw> limit_active_data;
    std::optional<LimitedDraw> chooseData;
    std::array<int, 4> propid{};
    BagData bag;
    std::int64_t diamonds = 0;
    bool canFreeMagicCall = false;
    bool isclick = true;  // false while a draw plays

    const Draw& diamondDraw(int size) const { return st_hero_lottery.at(size == 1 ? 1 : 2); }
    const Draw& materialDraw(int weekday) const { return st_hero_lottery.at(weekday + 3); }
    bool isDiamondEnough(int size) const { return diamonds >= diamondDraw(size).prop_number[0]; }
    bool isMaterialEnough(int weekday) const {
        return std::ranges::equal(propid, materialDraw(weekday).prop_number,
                                  [this](int item, int cost) { return bag.itemNum(item, Item_Type::ITEM) >= cost; });
    }
};
