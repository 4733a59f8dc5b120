#include "../Business.h"
#include "../Screens.h"
#include "../Stage.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/PetManage/ManageTalkLayer.h"
#include "app/PetManage/PetChooseLayer.h"
#include "app/PetManage/PetManageLayer.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "pet.pb.h"
#include "reward.pb.h"

using namespace engine;

namespace {

// Lets the pet praise the salary, complain, and praise again.
void talk(StaffSlot& slot) {
    constexpr std::pair<int, int> topicsAndMoods[] = {{1, 1}, {2, 2}, {3, 1}, {4, 3}};
    int minute = 41;
    for (const auto& [topic, mood] : topicsAndMoods) {
        const auto lines = ConfigData->st_pet_dialogue.find(slot.pet_data->pet_id, topic, mood);
        if (!lines.empty()) slot.talkData.push_back({formatText("11:%d", minute += 4), lines.front().comment, topic});
    }
}

// Four pets at work, one of them discontent, and a free post with pets to fill it.
void employ() {
    employSampleStaff(1, 2);
    for (const PetRow& row : ConfigData->st_pet) {
        wire::PetData pet;
        pet.set_pet_id(row.pet_id);
        pet.set_own_id(RoleData->player_info.player_id);
        pet.set_level(24 + row.pet_id * 7 % 9 * 5);
        pet.set_advance(row.pet_id % 3);
        for (int slot = 0; slot < pet.level() / 10; ++slot) {
            auto& skill = *pet.add_skill_datas();
            skill.set_gird_id(slot);
            skill.set_skill_id(1 + (row.pet_id + slot * 3) % 18);
            skill.set_x(5);
        }
        PetData->addPetData(pet);
    }
    for (StaffSlot& slot : PetManagerData->PetTeam) {
        if (auto& pet = slot.pet_data)
            pet->cur_capacity = PetData->getSalary(pet->pet_id, PetManagerData->asItIsNow(*pet).level);
    }
    PetManagerData->PetTeam[2].pet_data->fidelity = 42;
    PetManagerData->changeGirdJob(5, WAITER);
    for (StaffSlot& slot : PetManagerData->PetTeam)
        if (slot.pet_data) talk(slot);
}

void receiveGuests() {
    auto& menu = MenuData->mainMenuData;
    for (auto& [menu_id, dish] : menu) dish.sale_gold = 150 + menu_id % 5 * 45;
    for (int id = 1; id <= 9; ++id) {
        const MainMenu& dish = std::next(menu.begin(), id % std::ssize(menu))->second;
        CustomerTalk& guest = GuestData->GukeTalkData[id];
        guest = {
            .id = id, .menu_id = dish.menu_id, .gird_id = dish.gird_id, .money = 210 + id * 7, .pet_id = 5001 + id % 6};
        guest.NameStr =
            customers::drawName(ConfigData->st_customer_name.find(guest.pet_id), guest.pet_id, randomBetween);
        guest.SmellData = {
            .dish = {12, 20 + id, 18, 105, 9}, .environment = 14, .comfort = 8 + id, .patience_time = 60};
        for (int i = 0; i < customers::CRITERION_COUNT; ++i)
            guest.SmellData.verdict.met[i] = id % 4 == 1 || (id == 4 ? i < 3 : (id * 3 + i) % (id % 3 ? 8 : 4));
        for (const auto topic :
             {customers::COMMENT_ENVIRONMENT, customers::COMMENT_COMFORT, customers::COMMENT_WAITING})
            GuestData->addTalkData(id, topic, 1);
        const bool loses = id == 7;
        GuestData->BuysMenuData[id] = {
            .id = id, .menu_id = dish.menu_id, .gird_id = dish.gird_id, .sale_gold = loses ? 0 : dish.sale_gold};
        GuestData->addSale(id, loses ? -15 : dish.sale_gold - 60);
        int minute = 35;
        for (CustomerTalkEntry& said : guest.talkData) said.time = formatText("11:%d", minute += 6);
        if (id > 2) continue;
        guest.SmellData.add_player_exp = 300;
        guest.SmellData.gjs = guest.SmellData.verdict.gjs();
        GuestData->addTalkData(id, customers::COMMENT_VISIT, guest.SmellData.gjs);
    }
}

PetManageLayer& window(int tab) {
    employ();
    enterSampleRestaurant();
    receiveGuests();
    const auto window = ScreenLayer::open<PetManageLayer>();
    window->onDayFigures({.turnover = 128400, .profit = 73150});
    window->SetLeftGroupSelect(tab);
    return *window;
}

const Screens staff{
    {"PetManageLayer", [] { window(ManageTab::staff); }},
    {"PetManageLayer/skills", [] { window(ManageTab::staff).turnPage(ManageTab::staff, 2); }},
    {"Tip/skill",
     [] {
         window(ManageTab::staff).turnPage(ManageTab::staff, 2);
         holdTipped(9);
     }},
    {"PetManageLayer/menu", [] { window(ManageTab::menu); }},
    {"PetManageLayer/tastes", [] { window(ManageTab::menu).turnPage(ManageTab::menu, 2); }},
    {"PetManageLayer/customers", [] { window(ManageTab::customers); }},
    {"PetManageLayer/finances", [] { window(ManageTab::finances); }},
    {"PetChooseLayer",
     [] {
         employ();
         ScreenLayer::open<PetChooseLayer>(PetManagerData->PetTeam[2]);
     }},
    {"ManageTalkLayer",
     [] {
         window(ManageTab::staff);
         ScreenLayer::open<ManageTalkLayer>(*PetManagerData->PetTeam[0].pet_data);
     }},
    {"ManageTalkLayer/customer",
     [] {
         window(ManageTab::customers);
         ScreenLayer::open<ManageTalkLayer>(GuestData->GukeTalkData.at(1));
     }},
    {"addZClayer",
     [] {
         wire::PropItemData treats;
         treats.set_prop_id(ITEM_DOG_LOYALTY);
         treats.set_num(12);
         PropData->addProp(treats);
         window(ManageTab::staff).employeeRow(3)->openTreats();
     }},
};

}  // namespace
