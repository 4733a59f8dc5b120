#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/Bag/BagData.h"

// What the cards and the choice popup of a lottery for heroes read.
struct DyCall {
    using Costs = std::array<int, 4>;  // in the four lottery items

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
        Costs prop_number{};  // of diamond draws the first is the price
        int take_number = 1;
        std::string info;
    };
    struct Day {
        std::string type;
        int item_id = 0;
    };

    std::map<int, Hero> st_hero;
    std::map<int, Draw> st_hero_lottery;  // 1 and 2: for diamonds, once and ten times; 4 to 10: Monday to Sunday
    std::map<int, Day> rankWdy;           // 1 Monday to 7 Sunday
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
