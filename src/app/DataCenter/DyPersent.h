#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "app/DataCenter/DaysLeft.h"
#include "app/Shared.h"

struct MallRow;

// Tabs of the gift shop, by the currency that their goods cost: pink diamonds, blue diamonds, gold, friend points.
enum GiftShopTab : int { LB_PINK = 1, LB_CORGI = 2, LB_GOLD = 3, LB_FRIEND = 4 };

// Gift packs, cards and the two kinds of sign-in. At midnight, everything but the cards is cleared and requested again.
class DyPersentModule {
public:
    // The pages of the gift scene: shop, warehouse, weekly sign-in, first purchase, monthly sign-in.
    // QvEvent::UpdateDayData names the one whose data has changed.
    enum Page { LB = 1, CK = 2, QD = 3, SC = 4, QDKE = 5 };

    void init();
    void updateDay();

    // ---- gift packs ----
    // The packs that the player's levels allow, in the order of their ids.
    std::vector<const MallRow*> packsOnSale(int shop_id) const;
    const MallRow* getMallData(int shop_id, int gift_id) const;
    using Purchases = std::map<std::pair<int, int>, int>;  // by shop and pack
    void infoMallData(Purchases all) { mallData = std::move(all); }
    // Counts one more purchase.
    void setMallTimesData(int shop_id, int gift_id);
    int getMallTimesData(int shop_id, int gift_id) const;
    bool canBuy(const MallRow& pack) const;
    int purchasesLeft(const MallRow& pack) const;

    DaysLeft month_card, week_card;

    // ---- sign-in: `sign_id` is the group of rewards; 0 = there is no record yet ----
    struct Week {
        int sign_id = 0;
        int sign_day = 0;       // days signed before today
        bool sign_get = false;  // whether today is signed
    } signData;
    void infoSignData(const Week& week);

    struct Month {
        int sign_id = 0;
        std::set<int> sign_days;   // days of the year
        bool full_reward = false;  // claimed
        int signDayCount() const { return static_cast<int>(sign_days.size()); }
    } signKoreaData;
    bool isSignKorea(int day) const { return signKoreaData.sign_days.contains(day); }
    // Whether the player hasn't signed in on the monthly calendar today.
    bool isOpenMainSign() const;

    // ---- red points: a shop's is lit until its daily packs have been seen today ----
    void setMallRedPoint(int shop_id, bool show = false);
    bool getMallRedPoint(int shop_id) const { return litShops.contains(shop_id); }
    // Whether the player can still sign in for the week today. Korea shows that among its activities, so there it
    // counts only with `anywhere`.
    bool getLBSignRedPoint(bool anywhere = false) const;
    bool checkRedPoint(int page) const;
    bool checkRedPoint() const { return checkRedPoint(QD) || checkRedPoint(LB) || checkRedPoint(SC); }

private:
    Purchases mallData;
    std::set<int> litShops;
    bool weekWaits = false;
};
inline Shared<DyPersentModule> DyPersent;
