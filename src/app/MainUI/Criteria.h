#pragma once

#include <array>
#include <string>

#include "app/Language.h"
#include "rules/formulas/Customers.h"

// What guests judge, as the business report and a VIP's verdict show it.
namespace criteria {

// In the names of their widgets, by customers::Criterion.
inline const std::array<std::string, customers::CRITERION_COUNT> names = {"environment", "comfort", "wait", "color",
                                                                          "smell",       "taste",   "num",  "shape"};

enum Judgement { good = 1, fair, poor };
inline const std::string& remarkOn(int criterion, Judgement judgement) {
    return Language->jianbao[criterion + 1][judgement];
}

}  // namespace criteria
