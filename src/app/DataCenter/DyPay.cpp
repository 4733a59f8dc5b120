#include "app/DataCenter/DyPay.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/public/ServerTime.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/files/Settings.h"
#include "rules/Days.h"

using engine::settings;

namespace {

std::string orderKey(int product_id) {
    return engine::formatted("ordered_{}_{}", RoleData->player_info.player_id, product_id);
}

}  // namespace

void DyPayModule::addPayData(const PayData& record) {
    PayDatas[record.product_id] = record;
    if (record.times > 0) is_first_pay = true;
}

DyPayModule::PayData DyPayModule::recordOf(int product_id) const {
    const auto record = PayDatas.find(product_id);
    return record == PayDatas.end() ? PayData{} : record->second;
}

bool DyPayModule::checkRedPoint() const { return canGetTodyMonthCardDiamond(1) || canGetTodyMonthCardDiamond(2); }

void DyPayModule::resetTimes() {
    for (auto& [product_id, record] : PayDatas) {
        if (product_id != 1 && product_id != 2) record.times = 0;
    }
}

// ---- orders ----

bool DyPayModule::isExpected(int product_id) const { return timesExpected(product_id) > getTimes(product_id); }

void DyPayModule::expect(int product_id) {
    setTimesExpected(product_id, std::max(timesExpected(product_id), getTimes(product_id)) + 1);
    undecidedProduct = undecidedProduct ? 0 : product_id;
}

void DyPayModule::decided(bool paid) {
    const int product_id = std::exchange(undecidedProduct, 0);
    if (product_id && !paid) setTimesExpected(product_id, timesExpected(product_id) - 1);
}

// How often the product will have been bought once all orders have come.
int DyPayModule::timesExpected(int product_id) const {
    const engine::Value& noted = settings.get(orderKey(product_id));
    // The server's clock may have been ahead when this was noted.
    const bool isOld = std::abs(ServerTime->getTime() - noted["time"].integer()) > secondsADay;
    return isOld ? 0 : static_cast<int>(noted["times"].integer());
}

void DyPayModule::setTimesExpected(int product_id, int times) {
    settings.set(orderKey(product_id), engine::Value::Map{{"times", times}, {"time", ServerTime->getTime()}});
    settings.save();  // the game may be ended while the store's screen covers it
}

std::vector<Reward> DyPayModule::firstPayRewards() {
    return rewardsOf(ConfigData->st_reward.find(ConfigData->st_const_data.number("first_pay_reward")));
}
