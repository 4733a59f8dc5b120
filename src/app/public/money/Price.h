#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace engine {
class Image;
class Label;
}  // namespace engine

// What something costs, in a currency or any other prop.
struct Price {
    int prop_id = 0;
    std::int64_t amount = 0;

    bool isAffordable() const;
};

// Writes the amount, in red as long as the player has less.
void showPrice(engine::Label& amount, Price price);
void showPrice(engine::Label& amount, engine::Image& icon, Price price);

// Returns a discount as text: "40% off", or "-40%" with `brief`. An edition that names what is left of the price always
// has "6 tenths".
std::string discountText(double percentOff, bool brief = false);

// Whether the player can pay. If not, he is told what is short, and offered the gift shop when it is sold there:
//
//     if (!checkPrice(price)) return;
bool checkPrice(Price price);

// Returns the question whether to open the gift shop, for a player who is short of this prop. Empty if it isn't sold
// there.
std::string shortageQuestion(int prop_id);
// The gift shop's tab whose packs are paid in this currency.
std::optional<int> tabThatTakes(int prop_id);
