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

// "40% off", or in brief "-40%"; where the edition names what is left, "6 tenths" for both.
std::string discountText(double percentOff, bool brief = false);

// Whether the player can pay. If not, he is told what is short, and offered the gift shop when it is sold there:
//
//     if (!checkPrice(price)) return;
bool checkPrice(Price price);

// The question that leads to the gift shop; empty for what is not sold there.
std::string shortageQuestion(int prop_id);
// The gift shop's tab whose packs are paid in this currency.
std::optional<int> tabThatTakes(int prop_id);
