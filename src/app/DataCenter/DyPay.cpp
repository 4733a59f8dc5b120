#include "app/DataCenter/DyPay.h"

#include "app/DataCenter/ConfigData.h"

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

std::vector<Reward> DyPayModule::firstPayRewards() {
    return rewardsOf(ConfigData->st_reward.find(ConfigData->st_const_data.number("first_pay_reward")));
}
