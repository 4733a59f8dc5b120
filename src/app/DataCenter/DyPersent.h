#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "app/DataCenter/DaysLeft.h"
#include "app/Shared.h"

struct MallRow;

// Tabs of the gift shop, by the currency that its goods cost.
enum GiftShopTab : int { LB_PINK = 1, LB_CORGI = 2, LB_GOLD = 3, LB_FRIEND = 4 };  // pink and blue diamonds, ...

// Gift packs, cards and the two kinds of sign-in. All but the cards is forgotten at midnight, and asked for again.
class DyPersentModule {
public:
    // The pages of the gift scene, and what QvEvent::UpdateDayData is about.
    enum Page { LB = 1, CK = 2, QD = 3, SC = 4, QDKE = 5 };  // shop, warehouse, week, first purchase, month

    void init();
    void updateDay();

    // ---- gift packs ----
    // Those that the player's levels allow, by their id.
    std::vector<const MallRow*> packsOnSale(int shop_id) const;
    const MallRow* getMallData(int shop_id, int gift_id) const;
    using Purchases = std::map<std::pair<int, int>, int>;  // by shop and pack
    void infoMallData(Purchases all) { mallData = std::move(all); }
    // One more was bought.
    void setMallTimesData(int shop_id, int gift_id);
    int getMallTimesData(int shop_id, int gift_id) const;
    bool canBuy(const MallRow& pack) const;
    int purchasesLeft(const MallRow& pack) const;

    DaysLeft month_card, week_card;

    // ---- sign-in: without a group there is no record yet ----
    struct Week {
        int sign_id = 0;
        int sign_day = 0;       // days signed before today
        bool sign_get = false;  // today is
    } signData;
    void infoSignData(const Week& week);

    struct Month {
        int sign_id = 0;
        std::set<int> sign_days;   // of the year
        bool full_reward = false;  // taken
        int signDayCount() const { return static_cast<int>(sign_days.size()); }
    } signKoreaData;
    bool isSignKorea(int day) const { return signKoreaData.sign_days.contains(day); }
    // Today is still to be signed on the calendar.
    bool isOpenMainSign() const;

    // ---- red points: a shop's is lit until its daily packs have been seen today ----
    void setMallRedPoint(int shop_id, bool show = false);
    bool getMallRedPoint(int shop_id) const { return litShops.contains(shop_id); }
    // The week waits to be signed. Korea shows it among its activities, so there only with `anywhere`.
    bool getLBSignRedPoint(bool anywhere = false) const;
    bool checkRedPoint(int page) const;
    bool checkRedPoint() const { return checkRedPoint(QD) || checkRedPoint(LB) || checkRedPoint(SC); }

private:
    Purchases mallData;
    std::set<int> litShops;
    bool weekWaits = false;
};
inline Shared<DyPersentModule> DyPersent;
