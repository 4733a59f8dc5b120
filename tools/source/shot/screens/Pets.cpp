#include "../Sample.h"
#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/ShopData.h"
#include "app/KearaUI/CTSummonRateLayer.h"
#include "app/ManageNote/ManageNoteLayer.h"
#include "app/Pet/PetAloneSkillLayer.h"
#include "app/Pet/PetDetailLayer.h"
#include "app/Pet/PetQuickBuyLayer.h"
#include "app/Pet/PetSceneLayer.h"
#include "app/Pet/PetShowLayer.h"
#include "app/Pet/PetSkillResetLayer.h"
#include "app/Pet/PetSummonLayer.h"
#include "app/Pet/PetTenSummonLayer.h"
#include "app/Pet/PetfavourLayer.h"
#include "app/Pet/SkillGetLayer.h"
#include "engine/scene/Loop.h"
#include "pet.pb.h"
#include "reward.pb.h"

using namespace engine;

namespace {

// The player has every second pet, at different levels.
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

constexpr int grown = 6001;

void own(int prop_id, int count) {
    wire::PropItemData item;
    item.set_prop_id(prop_id);
    item.set_num(count);
    PropData->addProp(item);
}

// Opens the page of a pet with six skills, an exclusive one and a note. The player has the items that it needs next.
PetDetailLayer& openGrown() {
    OwnPet& pet = *PetData->getOwnPetData(grown);
    pet.level = std::max(pet.level, 64);
    pet.exp = 1200;
    pet.exclusive_skill[0] = true;
    pet.notes = {2};
    for (int slot = static_cast<int>(pet.skill_datas.size()); slot < 6; ++slot)
        pet.skill_datas.push_back({slot, 2 + slot * 4, slot, 5});
    for (const auto& [prop_id, count] :
         {std::pair{50010, 128}, {50011, 9}, {50013, 2}, {50023, 14}, {50024, 520}, {50008, 12}})
        own(prop_id, count);
    return *ScreenLayer::open<PetDetailLayer>(grown);
}

void openResults() {
    Define->TenSummonData = {{6005, true},         {6002, false}, {6007, true},  {6001, true},
                             {6001, true, 600104}, {6011, true},  {6013, false}, {6010, false},
                             {6009, true},         {6015, true},  {6004, false}};
    ScreenLayer::open<PetTenSummonLayer>();
}

// Shows a new pet, and waits until it has stepped out of the light.
void reveal(int pet_id, bool owned = false, int skin_id = 0) {
    ScreenLayer::open<PetShowLayer>(pet_id, owned, skin_id);
    Loop::current()->advance(6);
}

const Screens pets{
    {"PetfavourLayer", [] { openGrown().openFavour(); }},
    {"PetQuickBuyLayer",
     [] {
         const auto counter = make<PetQuickBuyLayer>(ConfigData->st_shop.find(int{Toy_Type})[1], ShopGoods{});
         openGrown().addChild(counter);
         counter->more(5);
     }},
    {"PetSkillResetLayer", [] { openGrown().showWindow(make<PetSkillResetLayer>(grown, 1)); }},
    {"PetAloneSkillLayer", [] { openGrown().showWindow(make<PetAloneSkillLayer>(grown)); }},
    {"SkillGetLayer",
     [] {
         openGrown();
         ScreenLayer::open<SkillGetLayer>(NewSkills{grown, {{6, 1}}});
     }},
    {"PetSubSkinLayer", [] { openGrown().switchLayer(PetDetailLayer::SKIN); }},
    {"PetSubSkinLayer/onSale",
     [] {
         PetData->addPetSkinData(grown, grown, 600101);  // what is worn stands in the middle
         openGrown().switchLayer(PetDetailLayer::SKIN);
     }},
    {"ManageNoteLayer",
     [] {
         openGrown().removeFromParent();
         ScreenLayer::open<ManageNoteLayer>();
     }},
    {"PetSummonLayer",
     [] {
         own(ITEM_SUMMON_TICKET, 7);
         ScreenLayer::open<PetSummonLayer>();
     }},
    {"PetSummonLayer/calling",
     [] {
         ScreenLayer::open<PetSummonLayer>();
         PetData->Local_Summon_PetId.assign(10, {RW_HERO, grown});
         QvEventCenter->DispichEvent(QvEvent::UpdataSummonInfoView);
     }},
    {"CTSummonRateLayer",
     [] {
         ScreenLayer::open<PetSummonLayer>();
         ScreenLayer::open<CTSummonRateLayer>(1);
     }},
    {"PetShowLayer", [] { reveal(6013); }},
    {"PetShowLayer/top", [] { reveal(6016); }},
    {"PetShowLayer/common", [] { reveal(6005); }},
    {"PetShowLayer/owned", [] { reveal(6009, true); }},
    {"PetShowLayer/skin", [] { reveal(6001, false, 600101); }},
    {"PetShowLayer/break",
     [] {
         PetData->addBraks(6003, 2);
         reveal(6003, true);
     }},
    {"PetTenSummonLayer", openResults},
    {"PetTenSummonLayer/one",
     [] {
         Define->TenSummonData = {{6014, false}};
         ScreenLayer::open<PetTenSummonLayer>();
     }},
    {"PetSceneLayer", [] { ScreenLayer::open<PetSceneLayer>(); }},
    {"PetDetailLayer", [] { ScreenLayer::open<PetDetailLayer>(6009); }},
};

}  // namespace
