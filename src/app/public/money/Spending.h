#pragma once

#include <functional>
#include <string>

#include "app/Shared.h"

namespace engine {
class Node;
}

// Buttons that spend rest until the player has seen what has changed: an answer has come, or a screen has opened or
// closed. So no second tap buys again, and none buys that was meant for what stood there a moment ago.
class SpendingModule {
public:
    static constexpr double glance = 1;

    // From now on; takes the place of an earlier rest. `word`: for who taps meanwhile.
    void rest(double seconds = glance, std::string word = {});
    bool isAtRest() const;
    const std::string& reason() const { return word; }

private:
    double until = 0;  // on the loop's clock
    std::string word;
};
inline Shared<SpendingModule> Spending;

// Like `onTap`, for every button that spends, or leads to where money is spent, without a question in between:
//
//     onSpend(uimap["Button_buy"], [this] { buy(); });
void onSpend(engine::Node& button, std::function<void()> spend);
// Whether the node is such a button, and at rest.
bool isResting(const engine::Node& button);
