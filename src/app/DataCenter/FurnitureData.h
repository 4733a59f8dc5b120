#pragma once

#include "app/NotThereYet.h"
#include "app/Shared.h"

// The furniture shop: goods, cart and warehouse. Not there yet.
class FurnitureDataModule {
public:
    // What the map is to show next, for sale or from the warehouse.
    struct Preview {
        int type = 0;  // a Furniture_Type
        int config_id = 0;
        int level = 1;
        int id = 0;  // 0 for what is on sale
    };
    Preview savePre;
    void setSavePre(const Preview& preview) { savePre = preview; }

    // One unit more in the cart. False when the shop doesn't sell it.
    bool addShopCarData(int /*furniture_type*/, int /*config_id*/) {
        notThereYet("the furniture shop");
        return false;
    }
    bool isShopCarEmpty() const { return true; }
};
inline Shared<FurnitureDataModule> FurnitureData;
