#pragma once

#include <functional>
#include <string>

#include "app/LayoutMap.h"

struct FurnitureRow;
struct ShopRow;

// What a card of the furniture shop stands for.
struct FurnitureEntry {
    const FurnitureRow* furniture = nullptr;
    int level = 1;
    int number = 1;                  // in the warehouse, or in the cart
    const ShopRow* terms = nullptr;  // of what is for sale
};

// The halves of a name like "set·piece". One without a dot is all set.
struct FurnitureName {
    std::string set, piece;
};
FurnitureName nameOf(const FurnitureRow& furniture);

enum class CardKind { goods, stored, inCart };

// Fills FurnitureUI/Node_item. `look` answers a tap on the picture, `act` the one button that this kind of card has.
void showFurnitureCard(const LayoutMap& card, const FurnitureEntry& entry, CardKind kind, std::function<void()> look,
                       std::function<void()> act);
