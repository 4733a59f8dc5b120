#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The furniture shop: goods, cart and warehouse. Not there yet.
class FurnitureDataModule {
public:
    // One unit more in the cart. False when the shop doesn't sell it.
    bool addShopCarData(int /*furniture_type*/, int /*config_id*/) {
        notThereYet("the furniture shop");
        return false;
    }
    bool isShopCarEmpty() const { return true; }
};
inline Shared<FurnitureDataModule> FurnitureData;
