#pragma once

#include <array>
#include <string>

#include "app/Language.h"
#include "rules/formulas/Customers.h"

// The criteria by which guests judge the restaurant, for the business report and the VIP's verdict.
namespace criteria {

// The criteria as their widgets are named, in the order of customers::Criterion.
inline const std::array<std::string, customers::CRITERION_COUNT> names = {"environment", "comfort", "wait", "color",
                                                                          "smell",       "taste",   "num",  "shape"};

enum Judgement { good = 1, fair, poor };
inline const std::string& remarkOn(int criterion, Judgement judgement) {
    return Language->jianbao[criterion + 1][judgement];
}

}  // namespace criteria
