#pragma once

#include <cstdint>
#include <optional>

#include "app/LayoutMap.h"
#include "app/Shared.h"

// The bar of the player's money at the top of most screens. Screens embed its layout as FileNode_currency, and pass
// that to initCurrencyNode() when they are built. The bar then updates itself.
class TopCurrencyNodeModule {
public:
    // Which currency the third box shows.
    enum Type { NONE = 1, ADROND, ADCOIN, FRIEND };  // blue diamonds, decoration coins, advert coins, friend points

    // Sets up the embedded bar. Without a node, builds a bar for the caller to add.
    LayoutMap initCurrencyNode(engine::Node* node = nullptr, Type top_type = NONE) const;
    void changeTopType(const LayoutMap& map, Type top_type = NONE) const;

    // Shows a gain as a number that rises and disappears.
    enum FreeText { GOLD = 1, EXPERIENCE };
    void createFreeText(FreeText text_type, std::int64_t num, engine::Node& parent,
                        std::optional<engine::Vec2> pos = {}) const;

    // Set up and update GonggongUI/Node_nomoney, the marker that blinks over a cart while the player can't pay for its
    // contents.
    void initMoneyTip(engine::Node& marker) const;
    void updateMoneyTip(engine::Node& marker, std::int64_t gold, std::int64_t adorn_coin) const;
};
inline Shared<TopCurrencyNodeModule> TopCurrencyNode;
