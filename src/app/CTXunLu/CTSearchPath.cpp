#include "app/CTXunLu/CTSearchPath.h"

#include <algorithm>

#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/GuestReports.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/MoveMessage.h"
#include "engine/audio/Audio.h"

using namespace customers;
using guests::verdictOf;

namespace {

constexpr int unhappyScore = 5;  // and below
constexpr double answerTime = 0.1;

int constant(std::string_view name) { return ConfigData->st_const_data.number(name); }

// Skills for the whole team count only for a pet that is known to be in the team.
int speedOf(int pet_id) {
    const auto* skills = PetManagerData->skillsOf(pet_id);
    return skills ? skills->Sudu_M + PetManagerData->PetTeam_Skill.AllPet_Sudu_M : 0;
}

int serviceTime(int job, int pet_id, PetDataModule::New_Attribute_Type gift, int base, int atLeast) {
    const int bonus = PetManagerData->skillsOf(pet_id) ? PetManagerData->PetTeam_Skill.Guke_Sudu_M : 0;
    return secondsOfService(base, PetData->getNewAttributeOfId(job, pet_id, gift), guests::sumOfStaff(gift), bonus,
                            atLeast);
}

// Has the guest comment on the price of his dish. A fair price is the usual price for the dish's grade or, if the
// ingredients cost more, the price recommended to the player.
void commentOnPrice(const Customer& guest) {
    const FoodData* dish = MenuData->findFood(guest.menu_id, guest.gird_id);
    const chapters::Offer offer = dish ? MenuData->getOffer(*dish) : chapters::Offer();
    if (offer.grade == 0) return;
    const int fair = std::max(MenuData->getMenuPrice(guest.menu_id, offer.grade), offer.price);
    GuestData->addTalkData(guest.id(), COMMENT_PRICE, guest.food_gold > fair ? 1 : 2);
}

void announceScore(int gjs) {
    const bool delighted = gjs == bestScore;
    if ((delighted || gjs <= unhappyScore) &&
        Define->ButtonTalkData.add(delighted ? TalkQueues::customerDelighted : TalkQueues::customerUnhappy))
        QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
    if (gjs <= 0) return;
    const auto& sounds = QvSound->sounds;
    engine::audio.playEffect(gjs <= unhappyScore ? sounds.sound_account1
                             : gjs < bestScore   ? sounds.sound_account2
                                                 : sounds.sound_account3);
}

// Bills the party as soon as no answer from the server is due. Until then the staff may be changing, and client and
// server must book the same wages.
void checkOut(Customer& last) {
    if (!NetEngine->checkWaitingCount()) return void(last.walker->after(answerTime, [&last] { checkOut(last); }));
    wire::CUpdateCustomer bills;
    for (Customer& guest : last.team.members)
        if (guest.stage == Customer::paying) guests::addBill(bills, guest);
    guests::send(std::move(bills));
}

void setBusiness(bool open) {
    wire::CSetBusiness request;
    request.set_business(open);
    NetEngine->sendMessage(request);
}

}  // namespace

// ---- opening ----

void CTSearchPathModule::OpenSearch() {
    const auto found = CTAdornData->GetAdornCheckData();
    if (!found) {
        CTAdornData->tellFault(found);
        MoveMessage->show(Language->open_lose);
        SeedCloseZelk();
    } else if (RoleData->player_info.business) {
        MoveMessage->show(Language->is_on_open);
    } else {
        setBusiness(true);
    }
    openRoom(found ? &found : nullptr);
}

void CTSearchPathModule::SeedCloseZelk() {
    RoleData->player_info.business = false;
    setBusiness(false);
}

Street& CTSearchPathModule::street() { return *CTSearchCenter; }

std::vector<Employee> CTSearchPathModule::staffOf(int job) const {
    std::vector<Employee> staff;
    for (const StaffSlot* slot : PetManagerData->getJobTeam(job))
        staff.push_back({slot->pet_data->pet_id, slot->pet_data->own_id});
    return staff;
}

// ---- how long things take ----

double CTSearchPathModule::guestStepTime() const { return guestStep(PetManagerData->PetTeam_Skill.Guke_Sudu_M); }

double CTSearchPathModule::staffStepTime(Employee waiter) const { return staffStep(speedOf(waiter.pet_id)); }

double CTSearchPathModule::getCookTime(Employee chef, int menu_id) const {
    const MenuRow* recipe = ConfigData->st_menu.find(menu_id);
    const int atLeast = constant("min_cook_time");
    return recipe ? recipes::secondsToCook(*recipe, speedOf(chef.pet_id), atLeast) : atLeast;
}

double CTSearchPathModule::getEatTime(Employee waiter) const {
    return serviceTime(WAITER, waiter.pet_id, PetDataModule::TYPE_SETVE, constant("eat_time"), constant("min_eating"));
}

double CTSearchPathModule::getEndPayTime() const {
    return serviceTime(MANAGER, PetManagerData->getCashID(), PetDataModule::TYPE_ACCOUNTANT, constant("check_time"),
                       constant("min_check"));
}

// ---- what the guests think ----

DiningRoom::Mood CTSearchPathModule::hasOrdered(Customer& guest) {
    const bool comfortable = verdictOf(guest).met[COMFORT];
    GuestData->addTalkData(guest.id(), COMMENT_COMFORT, comfortable ? 1 : 2);
    commentOnPrice(guest);
    return {static_cast<double>(guest.record.patience_time()), comfortable};
}

void CTSearchPathModule::hasLostPatience(Customer& guest) {
    if (CustomerTalk* talk = GuestData->findTalk(guest.id())) talk->SmellData.verdict.met[WAITING] = false;
    CTJianBaoData->countLostPatience();
    PetManagerData->refreshTab(ManageTab::customers);
}

void CTSearchPathModule::isServed(Customer& guest) {
    GuestData->addTalkData(guest.id(), COMMENT_WAITING, verdictOf(guest).met[WAITING] ? 1 : 2);
}

void CTSearchPathModule::hasEaten(Customer& guest) {
    const FoodData* dish = MenuData->findFood(guest.menu_id, guest.gird_id);
    const ChapterRow* chapter = ConfigData->st_chapter.find(RoleData->player_info.chapter_id);
    if (!dish || !chapter) return;
    GuestData->addTalkData(guest.id(), COMMENT_TASTE, tasteComment(dish->tastes, *chapter));
    PetManagerData->refreshTab(ManageTab::customers);
    guests::refreshComments(ManageTab::menu);
}

// ---- at the desk ----

void CTSearchPathModule::hasRisen(Customer& guest, int turn) {
    goToDesk(guest, turn, [this, &guest] {
        if (!guest.team.anyIs(Customer::finished, Customer::queueing)) pay(guest);
    });
}

// Bills the whole party at once, when its last member stands in line and there is a cashier.
void CTSearchPathModule::pay(Customer& last) {
    if (!hasCashier()) return void(last.walker->after(retryTime, [this, &last] { pay(last); }));
    last.walker->after(getEndPayTime(), [&last] { checkOut(last); });
}

// Even if the room has closed since the guest was billed, his opinion counts and a VIP's gifts are shown.
void CTSearchPathModule::UpdataGukeState(const wire::CustomerReply& reply) {
    Customer* guest = sendHome(reply.id());
    CustomerTalk* talk = GuestData->findTalk(reply.id());
    if (!talk || talk->SmellData.add_player_exp) return;  // he had paid already
    const int gjs = reply.has_gjs() ? reply.gjs() : talk->SmellData.verdict.gjs();
    talk->SmellData.add_player_exp = reply.add_player_exp();
    talk->SmellData.gjs = gjs;
    GuestData->addTalkData(reply.id(), COMMENT_VISIT, gjs);
    if (guest) {
        guest->walker->playEndReward(reply.add_main_scene_exp(), reply.add_player_exp(), reply.add_gold());
        announceScore(gjs);
    }
    if (talk->is_vip) {
        GuestData->GukeVipData = reply;
        QvEventCenter->DispichEvent(QvEvent::addGukeVipLayer);
    }
    if (!guest) GuestData->forget(reply.id());
}

Customer* CTSearchPathModule::sendHome(int id) {
    Customer* guest = CTSearchCenter->findGuest(id);
    if (!guest || (guest->stage != Customer::paying && guest->stage != Customer::billed)) return nullptr;
    leave(*guest);
    return guest;
}
