#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "app/ScreenLayer.h"
#include "app/Way.h"

struct PayRow;

// What the purchase screens of all editions share: the currency bar, a mascot and grids of products.
class PayScreen : public ScreenLayer {
public:
    static constexpr std::string_view nodeName = "PayScreen";

protected:
    PayScreen(std::string_view layout, int mascot);

    // Shows the products in a grid, and updates it after every purchase.
    void showProducts(engine::Node& view, const std::vector<const PayRow*>& products);
    virtual void choose(const PayRow& product) = 0;
    // Calls `goOn`, but asks the player first if the purchase brings double diamonds, or if an earlier order of the
    // same product may still be on its way.
    void mentionTerms(const PayRow& product, std::function<void()> goOn);

private:
    void updateItem(const LayoutMap& cell, const PayRow& product);
};

namespace Ways {
inline constexpr Way<> koreaShop{"koreaShop"};  // where diamondShop leads in the Korea edition
}
