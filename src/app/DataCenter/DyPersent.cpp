#include "app/DataCenter/DyPersent.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "engine/files/Settings.h"
#include "rules/Days.h"
#include "rules/formulas/Shops.h"

namespace {

std::string seenKey(int shop_id) { return std::to_string(shop_id) + "Persent_RedPoint_time"; }

bool wasSeenToday(int shop_id) {
    const auto seen = static_cast<std::int64_t>(engine::settings.getNumber(seenKey(shop_id)));
    return days::dayOf(seen + ServerTime->getTimeZoneDelta()) == days::dayOf(ServerTime->shiftedNow());
}

}  // namespace

void DyPersentModule::init() {
    for (const MallRow& pack : ConfigData->st_mall) {
        if (pack.times_type == shops::daily && !wasSeenToday(pack.shop_id)) litShops.insert(pack.shop_id);
    }
}

void DyPersentModule::updateDay() {
    signData = {};
    signKoreaData = {};
    mallData.clear();
    init();
}

// ---- gift packs ----

std::vector<const MallRow*> DyPersentModule::packsOnSale(int shop_id) const {
    const auto& player = RoleData->player_info;
    std::vector<const MallRow*> packs;
    for (const MallRow& pack : ConfigData->st_mall) {
        if (pack.shop_id == shop_id && pack.res_level <= player.ct_level && pack.player_level <= player.level)
            packs.push_back(&pack);
    }
    std::ranges::stable_sort(packs, {}, &MallRow::gift_id);
    return packs;
}

const MallRow* DyPersentModule::getMallData(int shop_id, int gift_id) const {
    return shops::findPack(ConfigData->st_mall, shop_id, gift_id);
}

void DyPersentModule::setMallTimesData(int shop_id, int gift_id) {
    ++mallData[{shop_id, gift_id}];
    if (gift_id == shops::monthCard) month_card = shops::monthCardDays - 1;
    if (gift_id == shops::weekCard) week_card = shops::weekCardDays - 1;
}

int DyPersentModule::getMallTimesData(int shop_id, int gift_id) const {
    const auto bought = mallData.find({shop_id, gift_id});
    return bought == mallData.end() ? 0 : bought->second;
}

bool DyPersentModule::canBuy(const MallRow& pack) const {
    if (!shops::isCard(pack)) return getMallTimesData(pack.shop_id, pack.gift_id) < pack.times;
    return (pack.gift_id == shops::weekCard && week_card <= 0) || (pack.gift_id == shops::monthCard && month_card <= 0);
}

// A card that has run out can be bought again, however often it was bought before.
int DyPersentModule::purchasesLeft(const MallRow& pack) const {
    const int left = shops::remaining(pack.times, getMallTimesData(pack.shop_id, pack.gift_id));
    return left == 0 && canBuy(pack) ? pack.times : left;
}

// ---- sign-in ----

void DyPersentModule::infoSignData(const Week& week) {
    signData = week;
    weekWaits = !week.sign_get;
}

bool DyPersentModule::isOpenMainSign() const { return !isSignKorea(ServerTime->daysOnYear()); }

// ---- red points ----

void DyPersentModule::setMallRedPoint(int shop_id, bool show) {
    if (show) {
        litShops.insert(shop_id);
    } else {
        engine::settings.set(seenKey(shop_id), ServerTime->getTime());
        litShops.erase(shop_id);
    }
}

bool DyPersentModule::getLBSignRedPoint(bool anywhere) const {
    return weekWaits && (anywhere || !edition().signsInAmongEvents);
}

// Japan has no page for the first purchase, so the player couldn't clear a red point for it.
bool DyPersentModule::checkRedPoint(int page) const {
    if (page == LB) return !litShops.empty();
    if (page == QD) return getLBSignRedPoint();
    return page == SC && !edition().firstPurchaseByMail && DyPay->isFirstPayRewardWaiting();
}
