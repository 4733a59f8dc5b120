#pragma once

#include <cstdint>

#include "app/LayoutMap.h"

// The accounts of the management window, on a ManagementUI/Node_finance.
namespace FinanceView {

struct DayFigures {
    std::int64_t turnover = 0, profit = 0;
};

// Shows the latest sales and their sums.
void showSales(const LayoutMap& panel);
void showDay(const LayoutMap& panel, const DayFigures& day);

}  // namespace FinanceView
