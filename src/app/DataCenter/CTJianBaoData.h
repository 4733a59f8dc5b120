#pragma once

#include <array>

#include "app/Shared.h"
#include "rules/formulas/Customers.h"

// What the business report counts: the guests since the last report, and how many of them got what they wanted.
class CTJianBaoDataModule {
public:
    void reset() { *this = {}; }
    // A guest counts as served in time until he loses his patience, even if that is in the next period.
    void countGuest(const customers::Verdict& verdict);
    void countLostPatience() { --OK_Num[customers::WAITING]; }

    // The scores, from 0 to 10, by customers::Criterion.
    std::array<double, customers::CRITERION_COUNT> getValueForNum() const;
    // Shows the report, and begins the next period.
    void addJianBaoLayer();

    int Guke_Num = 0;
    std::array<int, customers::CRITERION_COUNT> OK_Num{};
};
inline Shared<CTJianBaoDataModule> CTJianBaoData;
