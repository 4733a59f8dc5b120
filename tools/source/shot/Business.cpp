#include "Business.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "Stage.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/GuestReports.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/RestaurantEvents.h"
#include "engine/scene/Loop.h"
#include "pet.pb.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr double roundTime = 1.5;

void announce(int group_id, int size) {
    const auto& models = ConfigData->st_customer_name_index;
    const auto& menu = MenuData->mainMenuData;
    wire::SNewCustomer party;
    for (int id = group_id; id < group_id + size; ++id) {
        const MainMenu& dish = std::next(menu.begin(), id % std::ssize(menu))->second;
        auto& guest = *party.add_customer_datas();
        guest.set_id(id);
        guest.set_group_id(group_id);
        guest.set_model_id(models[id * 5 % models.size()].front().customer_id);
        guest.set_menu_id(dish.menu_id);
        guest.set_gird_id(dish.gird_id);
        guest.set_wallet(dish.sale_gold);
        guest.set_comfort(id % 4 ? 0 : 1000);
        guest.set_patience_time(id % 5 ? 90 : 12);
    }
    GuestData->addGukeTeam(party);
}

void takeMoney() {
    std::vector<wire::CustomerReply> replies;
    for (const auto& [group_id, team] : CTSearchCenter->teams()) {
        if (team.anyIs(Customer::street, Customer::queueing)) continue;
        for (const Customer& guest : team.members) {
            if (guest.stage != Customer::paying) continue;
            auto& reply = replies.emplace_back();
            reply.set_id(guest.id());
            reply.set_state(customers::checkedOut);
            reply.set_add_gold(180 + guest.id() * 7 % 90);
            reply.set_add_player_exp(300);
            reply.set_add_main_scene_exp(20);
        }
    }
    for (const auto& reply : replies) QvEventCenter->DispichEvent(QvEvent::CustomerPaid, reply);
}

int guestsThere() {
    int count = 0;
    for (const auto& [group_id, team] : CTSearchCenter->teams())
        count += static_cast<int>(
            std::ranges::count_if(team.members, [](const Customer& one) { return one.stage != Customer::gone; }));
    return count;
}

}  // namespace

void employSampleStaff(int chefs, int waiters) {
    std::vector<wire::PetJob> places;
    for (auto row = ConfigData->st_pet.begin(); std::ssize(places) < 1 + chefs + waiters; ++row) {
        const int number = static_cast<int>(places.size());
        wire::PetJob& place = places.emplace_back();
        place.set_gird_id(number + 1);
        place.set_job(number == 0 ? 1 : number <= chefs ? 2 : 3);
        auto& pet = *place.mutable_pet_data();
        pet.set_pet_id(row->pet_id);
        pet.set_own_id(RoleData->player_info.player_id);
        pet.set_level(1);
        pet.set_fidelity(100);
        pet.set_cur_capacity(10);
    }
    PetManagerData->initPetTeam(places);
    PetManagerData->PetTeam_Skill.AllPet_Sudu_M = 45;  // a practised team
}

void runSampleBusiness(std::vector<int> parties, int guests) {
    Loop::current()->scheduler.every(roundTime, [=, next_id = 1, turn = std::size_t{0}]() mutable {
        if (!CTSearchCenter->isOpen()) return;
        RoleData->player_info.business = true;
        takeMoney();
        if (guestsThere() >= guests || !GuestData->GukeTeamMsg.empty()) return;
        const int size = parties[turn++ % parties.size()];
        announce(std::exchange(next_id, next_id + size), size);
    });
}

void enterSampleRestaurant() {
    MyApp->enterScene("MainScene");
    waitForLoading(*Loop::current());
}

void inBusiness(double seconds) {
    employSampleStaff(3, 3);
    MyApp->enterScene("MainScene");
    // One party for each table, as large as the table. Large parties come first, as they go far into the room.
    std::vector<int> parties;
    for (const auto& [id, piece] : CTAdornData->OnMap_Adorn_Data) {
        const FurnitureRow& row = *ConfigData->st_res_furniture.find(piece.config_id);
        if (row.furniture_type == FURNITURE_TABLE) parties.push_back(row.table_num);
    }
    std::ranges::sort(parties, std::greater());
    runSampleBusiness(parties, std::reduce(parties.begin(), parties.end()));
    for (double passed = 0; passed < seconds; passed += 0.1) Loop::current()->step(0.1);
}
