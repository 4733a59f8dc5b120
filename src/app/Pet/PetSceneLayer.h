#pragma once

#include <vector>

#include "app/DataCenter/PetData.h"
#include "app/QvWidget/CellList.h"
#include "app/ScreenLayer.h"

// Every pet of the game on a card: those of the player with what they can do, the others with their price in badges.
class PetSceneLayer : public ScreenLayer {
public:
    PetSceneLayer();

    // The player's pets in the order of the cards, to leaf through them.
    std::vector<int> ownPetIds() const;
    // Call after a pet has changed elsewhere: sorts the cards again, without scrolling.
    void ResetSortPetUI();
    // The card that the tutorial points at. Empty if it is out of sight, or if the pet's level is already too high for
    // the lesson.
    LayoutMap getGuideNeed() const;
    void openDetailForGuide();  // opens the page of that card's pet

private:
    void place();
    void slideIn();
    void bindPanels();

    void ownEvent(PetDataModule::Own_Type which);
    void sortEvent(PetDataModule::Sort_Type order);
    void readPets();
    void updateBootom();

    CellList& showCards();
    void makePetCell(const LayoutMap& card, const ListedPet& pet);
    void showOwned(const LayoutMap& card, const ListedPet& pet);
    void openDetail(int pet_id, bool isGuide);
    void exchange(const PetRow& pet);

    PetDataModule::Own_Type ownSelect = PetDataModule::OWN_ALL;
    PetDataModule::Sort_Type sortSelect = PetDataModule::SORT_FAVOUR;
    std::vector<ListedPet> petData;  // as the cards show them
};
