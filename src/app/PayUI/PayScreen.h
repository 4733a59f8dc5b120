#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "app/ScreenLayer.h"
#include "app/Way.h"

struct PayRow;

// What the purchase screens of all editions have: the bar, a mascot and grids of products.
class PayScreen : public ScreenLayer {
public:
    static constexpr std::string_view nodeName = "PayScreen";

protected:
    PayScreen(std::string_view layout, int mascot);

    // They are drawn anew after every purchase.
    void showProducts(engine::Node& view, const std::vector<const PayRow*>& products);
    virtual void choose(const PayRow& product) = 0;
    // Goes on at once, or once the player has agreed to what he hears: that this is doubled, or may be on its way
    // already.
    void mentionTerms(const PayRow& product, std::function<void()> goOn);

private:
    void updateItem(const LayoutMap& cell, const PayRow& product);
};

namespace Ways {
inline constexpr Way<> koreaShop{"koreaShop"};  // where diamondShop leads in that edition
}
