#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "rules/Ids.h"

// Numbers that several parts of the client share. Those that the server and the static tables use too are in
// rules/Ids.h.

// Short names for the ids of currencies and experience.
namespace Special_Prop_Id {
enum : int {
    gold = PROP_GOLD_ID,
    pink_diamond = PROP_PINK_DIAMOND_ID,
    corgi_coin = PROP_BLUE_DIAMOND_ID,
    pet_badge = PROP_ZELK_COIN_ID,
    ct_exp = PROP_SCENE_EXP_ID,
    good_exp = PROP_EXP_ID,
    adorn_coin = PROP_ADORN_COIN_ID,
    friend_point = PROP_FRIEND_POINT,
    ad_coin = PROP_AD_COIN,
};
}

// Which red dot of the main screen to refresh.
enum Home_RedPoint_Type : int {
    MISSION_REDPOINT = 1,
    MENU_REDPOINT = 2,
    PRESENT_REDPOINT = 3,
    ACTIVITY_REDPOINT = 4,
    MARKET_REDPOINT = 5,
};

// Drawing orders on the restaurant's map. Some are base values: a front wall piece adds the number of its grid line, a
// person on the street the sum of his cell's coordinates.
namespace TileMap_Zorde {
enum : int {
    Adorn_Erroy = 33444,    // a decoration held over a place where it can't stand
    Down_wall = 999900000,  // the front walls; the cell markers of the editing view lie one below
    Street = 999933333,     // the street, and the people on it
    Tree = 999988888,       // the grass over the street
    Circle = 999999999,     // the rings around what is selected
};
}

namespace Push_Type {
inline constexpr std::string_view lunch = "lunch", super = "super", pvp = "pvp";
}

inline constexpr int MaxPropReward = 10;  // cells of the panel that shows the contents of an opened item
inline constexpr int Skill_Info = 71;     // the `tipType` of TipNodeHelper for a pet's skill
inline constexpr bool open_pay = true;

// Counts the prompts that the main screen's speech bubble still has to show, by kind. The bubble shows the kinds in
// this order.
class TalkQueues {
public:
    enum Kind { staffChatter, customerDelighted, customerUnhappy, loyaltyLow, upgradePossible };

    // Returns false, and adds nothing, if enough prompts of this kind are waiting already.
    bool add(Kind kind) {
        if (waiting[kind] >= 2) return false;
        ++waiting[kind];
        return true;
    }

    bool empty() const { return waiting == decltype(waiting){}; }

    // Takes the next prompt. Call it only if there is one.
    Kind take() {
        int kind = 0;
        while (waiting.at(kind) == 0) ++kind;
        --waiting[kind];
        return Kind(kind);
    }

    void clear() { waiting = {}; }

private:
    std::array<int, 5> waiting{};
};

// Variables through which modules share state. What only one module needs is kept in that module.
class DefineModule {
public:
    struct SummonResult {
        int pet_id = 0;
        bool have_key = false;
        int skin_id = 0;
    };

    bool OnSummonLayer = false;   // recruitment is open: new skins show no reward toast
    bool Activity_ToPay = false;  // the activities are open: the pay screen reports that it was opened from there
    bool login_OK = false;        // a login may be sent
    int vip_customer_inventory = 0;
    TalkQueues ButtonTalkData;
    std::vector<SummonResult> TenSummonData;
};
inline Shared<DefineModule> Define;
