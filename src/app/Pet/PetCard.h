#pragma once

#include <utility>

#include "app/DataCenter/PetData.h"
#include "app/LayoutMap.h"
#include "app/QvWidget/CellList.h"

// What the collection and the choice of staff have in common: tall cards of pets, in an order that the player picks.

// The view takes six cards in a row. Answers the shape of its grid.
ListShape fitPetCards(engine::Node& view, double screenWidth);

inline constexpr std::pair<const char*, PetDataModule::Sort_Type> petOrderButtons[] = {
    {"Button_favor", PetDataModule::SORT_FAVOUR},
    {"Button_guide", PetDataModule::SORT_GUIDE},
    {"Button_ability", PetDataModule::SORT_ABILITY},
    {"Button_rare", PetDataModule::SORT_QUALITY}};

// Fills PetUI/Node_pet or PetUI/Node_pet_leave, all but name and level. Only a pet that the player has shows values.
void showPetCard(const LayoutMap& card, const ListedPet& pet);
