#include "../Sample.h"
#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/Pet/PetSceneLayer.h"
#include "pet.pb.h"

namespace {

// Every second pet, some of them grown and one in other clothes.
void employ() {
    int number = 0;
    for (const PetRow& row : ConfigData->st_pet) {
        if (++number % 2 == 0) continue;
        wire::PetData pet;
        pet.set_pet_id(row.pet_id);
        pet.set_level(number == 1 ? 100 : number * 3);
        pet.set_advance(number % 3);
        PetData->addPetData(pet);
    }
}

const Screens pets{
    {"PetSceneLayer",
     [] {
         employ();
         ScreenLayer::open<PetSceneLayer>();
     }},
};

}  // namespace
