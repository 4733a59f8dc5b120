#pragma once

#include <utility>

#include "app/DataCenter/PetData.h"
#include "app/LayoutMap.h"
#include "app/QvWidget/CellList.h"

// The tall cards of pets that the collection and the choice of staff share. The player picks the order of the cards.

// Fits the view to six cards in a row, and returns the shape of its grid.
ListShape fitPetCards(engine::Node& view, double screenWidth);

inline constexpr std::pair<const char*, PetDataModule::Sort_Type> petOrderButtons[] = {
    {"Button_favor", PetDataModule::SORT_FAVOUR},
    {"Button_guide", PetDataModule::SORT_GUIDE},
    {"Button_ability", PetDataModule::SORT_ABILITY},
    {"Button_rare", PetDataModule::SORT_QUALITY}};

// Fills a PetUI/Node_pet or PetUI/Node_pet_leave, except for name and level. Values show only for pets that the player
// has.
void showPetCard(const LayoutMap& card, const ListedPet& pet);
