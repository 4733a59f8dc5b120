#include "../Sample.h"
#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/Pet/PetDetailLayer.h"
#include "app/Pet/PetSceneLayer.h"
#include "pet.pb.h"

namespace {

// Every second pet, some of them grown and one in other clothes.
void adopt(Sample::Kind kind) {
    int number = 0;
    for (const PetRow& row : ConfigData->st_pet) {
        if (++number % 2 == 0) continue;
        wire::PetData pet;
        pet.set_pet_id(row.pet_id);
        pet.set_level(kind == Sample::extreme ? 100 : 4 + number * 5 % 23);
        pet.set_advance(number % 3);
        for (int slot = 0; slot < pet.level() / 10; ++slot) {
            auto& skill = *pet.add_skill_datas();
            skill.set_gird_id(slot);
            skill.set_skill_id(1 + slot * 3);
            skill.set_x(5);
        }
        pet.set_exp(number * 2);
        PetData->addPetData(pet);
    }
}

const Sample sample{adopt};

const Screens pets{
    {"PetSceneLayer", [] { ScreenLayer::open<PetSceneLayer>(); }},
    {"PetDetailLayer", [] { ScreenLayer::open<PetDetailLayer>(6009); }},
};

}  // namespace
