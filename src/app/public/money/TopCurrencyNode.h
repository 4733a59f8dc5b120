#pragma once

#include <cstdint>
#include <optional>

#include "app/LayoutMap.h"
#include "app/Shared.h"

// The bar of the player's money at the top of most screens. Screens embed its layout as FileNode_currency and hand that
// over when they are built; the bar then looks after itself.
class TopCurrencyNodeModule {
public:
    // What the second slot counts.
    enum Type { NONE = 1, ADROND, ADCOIN, FRIEND };  // blue diamonds, decoration coins, advert coins, friend points

    // Without a node, a bar is built for the caller to add.
    LayoutMap initCurrencyNode(engine::Node* node = nullptr, Type top_type = NONE) const;
    void changeTopType(const LayoutMap& map, Type top_type = NONE) const;

    // A gain that rises and is gone.
    enum FreeText { GOLD = 1, EXPERIENCE };
    void createFreeText(FreeText text_type, std::int64_t num, engine::Node& parent,
                        std::optional<engine::Vec2> pos = {}) const;

    // The marker that blinks over a cart, GonggongUI/Node_nomoney, while the player cannot pay for what is in it.
    void initMoneyTip(engine::Node& marker) const;
    void updateMoneyTip(engine::Node& marker, std::int64_t gold, std::int64_t adorn_coin) const;
};
inline Shared<TopCurrencyNodeModule> TopCurrencyNode;
