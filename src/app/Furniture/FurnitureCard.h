#pragma once

#include <functional>
#include <string>

#include "app/LayoutMap.h"

struct FurnitureRow;
struct ShopRow;

// The decoration that a card of the furniture shop shows.
struct FurnitureEntry {
    const FurnitureRow* furniture = nullptr;
    int level = 1;
    int number = 1;                  // in the warehouse, or in the cart
    const ShopRow* terms = nullptr;  // its row in the shop; null in the warehouse
};

// The two parts of a name like "set·piece". Without a dot, the whole name is the set's.
struct FurnitureName {
    std::string set, piece;
};
FurnitureName nameOf(const FurnitureRow& furniture);

enum class CardKind { goods, stored, inCart };

// Fills FurnitureUI/Node_item. `look` is called for taps on the picture, `act` for the one button that this kind of
// card has.
void showFurnitureCard(const LayoutMap& card, const FurnitureEntry& entry, CardKind kind, std::function<void()> look,
                       std::function<void()> act);
