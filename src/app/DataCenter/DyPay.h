#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/DataCenter/DaysLeft.h"
#include "app/Shared.h"
#include "rules/Reward.h"

// What the player has bought with money.
class DyPayModule {
public:
    struct PayData {
        int product_id = 0;
        int times = 0;
        DaysLeft month_card_day;
        bool is_got = false;  // today's diamonds of the card have been claimed
    };
    static constexpr int curr_month_card_id = 200;

    void addPayData(const PayData& record);
    int getTimes(int product_id) const { return recordOf(product_id).times; }
    bool isBuyMonthCard(int product_id) const { return recordOf(product_id).month_card_day > 0; }
    bool canGetTodyMonthCardDiamond(int product_id) const {
        return isBuyMonthCard(product_id) && !recordOf(product_id).is_got;
    }

    // These three are for a product table in which products 1 and 2 are month cards.
    bool checkRedPoint() const;
    bool isGetAllMonthCard() const { return recordOf(1).is_got && recordOf(2).is_got; }
    void resetTimes();

    bool isFirstPayRewardWaiting() const { return is_first_pay && !is_first_pay_reward; }
    static std::vector<Reward> firstPayRewards();

    std::map<int, PayData> PayDatas;
    bool is_first_pay = false;         // the player has bought something with money
    bool is_first_pay_reward = false;  // the bonus for the first purchase has been claimed
    std::string openOrder;             // number of the order that is under way; empty = none
    int drawn = 0;                     // the random part of the last order's number

    // ---- what was ordered in the phone's store and may have been paid for, though it has not come yet ----
    // The device remembers these orders across restarts, for a day.
    bool isExpected(int product_id) const;
    void expect(int product_id);
    // Takes the store's final answer to an order. It doesn't say to which one, so if several are open, all may still
    // come.
    void decided(bool paid);

private:
    PayData recordOf(int product_id) const;
    int timesExpected(int product_id) const;
    void setTimesExpected(int product_id, int times);

    int undecidedProduct = 0;  // of the only order that the store has yet to decide on; 0 = none, or unclear
};
inline Shared<DyPayModule> DyPay;
