#pragma once

#include <vector>

#include "app/DataCenter/PetManagerData.h"
#include "app/ScreenLayer.h"

// Lets the player choose which pet works in one place of the staff. The one that has the place now comes first, and can
// be dismissed.
class PetChooseLayer : public ScreenLayer {
public:
    explicit PetChooseLayer(const StaffSlot& slot);

    // The card of the tutorial's manager, chef or waiter (1 to 3). Its origin is its middle.
    engine::Node* CheckGuide(int index) const;

private:
    void showOrders(bool open) const;
    void SortPetData(PetDataModule::Sort_Type order);
    void makePetCell(const LayoutMap& card, const ListedPet& pet);
    bool holdsPlace(const OwnPet& pet) const;

    void appoint(const ListedPet& pet);
    void dismissPet();
    void setPet(int pet_id, int own_id);

    const StaffSlot place;
    std::vector<ListedPet> AllPetData;
    int SortIndex = 0;
};
