#include "app/CTXunLu/CTSearchCenter.h"

#include "app/CTXunLu/CTSearchPath.h"
#include "app/CTXunLu/GuestReports.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/Announcements.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/StaffTexts.h"
#include "engine/Log.h"
#include "engine/Random.h"

using namespace customers;

namespace {

constexpr double tickTime = 1.5;  // seconds; at most one party sets out per tick
constexpr double staffTalkTime = 60, reportTime = 310;
constexpr double sulking = 1;  // seconds, for a guest who can't pay

// ---- who comes ----

bool isSound(const CustomerTeam& team) {
    if (team.empty() || std::ssize(team) > largestTeam) return false;
    const std::int64_t group_id = team.front().group_id();
    std::int64_t id = group_id;
    return group_id > 0 && std::ranges::all_of(team, [&](const auto& guest) {
               return guest.group_id() == group_id && guest.id() == id++ && guest.model_id() > 0;
           });
}

// Takes over what the guest has ordered. A guest without an order can't pay, even if there is a cheaper dish by the
// time that he is at the door.
void getFoodData(Customer& guest) {
    const auto order = GuestData->BuysMenuData.find(guest.id());
    guest.is_money = order == GuestData->BuysMenuData.end();
    if (guest.is_money) return;
    guest.menu_id = order->second.menu_id;
    guest.gird_id = order->second.gird_id;
    guest.food_gold = order->second.sale_gold;
}

// ---- at the door ----

// Returns why no guest can be served; empty if guests can be served.
std::string whatIsMissing() {
    const auto& text = Language->petManage;
    if (MenuData->mainMenuData.empty()) return text.manage_not_menu;
    return PetManagerData->CheckPetIsOK() ? "" : text.manage_not_staff;
}

// Tells the player why no guest can be served, as soon as no other window is open. If he was just exchanging a dish or
// an employee, nothing is missing any more by then.
void sayWhatIsMissing() {
    Announcements->add(Announcements->nobodyServed, [] {
        if (const std::string missing = whatIsMissing(); !missing.empty()) Alert->show(missing);
    });
}

bool CheckTeamPerson() {
    if (whatIsMissing().empty()) return true;
    sayWhatIsMissing();
    return false;
}

bool CheckChapterMeiLi() {
    const ChapterRow* chapter = ConfigData->st_chapter.find(RoleData->player_info.chapter_id);
    return !chapter ||
           engine::randomBetween(1, 100) > percentPutOff(guests::sumOfStaff(PetDataModule::TYPE_CHARM), chapter->charm);
}

// Notes what the guest wishes, and judges the environment just inside the door and the comfort at his seat.
CustomerTalk& lookAround(const Customer& guest, TilePoint seat) {
    const wire::CustomerRecord& record = guest.record;
    CustomerWishes wishes{
        .dish = {record.colour(), record.incense(), record.flavour(), record.quantity(), record.appearance()},
        .environment = record.environment(),
        .comfort = record.comfort(),
        .patience_time = record.patience_time(),
        .is_gold_OK = !guest.is_money};
    const TileCellData* entry = CTTileData->cell(CTWallData->entryCell());
    const TileCellData* chair = CTTileData->cell(seat);
    wishes.verdict.met[ENVIRONMENT] = entry && entry->HJ_num >= wishes.environment;
    wishes.verdict.met[COMFORT] = chair && chair->SS_num >= wishes.comfort;
    wishes.verdict.met[WAITING] = true;
    return GuestData->GukeTalkData[guest.id()] = {.id = guest.id(),
                                                  .menu_id = guest.menu_id,
                                                  .gird_id = guest.gird_id,
                                                  .money = record.wallet(),
                                                  .pet_id = record.model_id(),
                                                  .customer_type = record.customer_type(),
                                                  .NameStr = guest.NameStr,
                                                  .is_vip = record.is_vip(),
                                                  .SmellData = wishes};
}

// Judges the guest's dish as the present staff cooks it. An attribute that falls short for the first time is marked in
// the management window.
void judgeDish(CustomerTalk& guest) {
    const FoodData* dish = MenuData->findFood(guest.menu_id, guest.gird_id);
    if (!dish) return;
    const recipes::Attributes cooked = PetData->getMenuDataForSkill(dish->attributes);
    auto& tooLow = GuestData->MenuSXData[guest.menu_id][guest.gird_id];
    const auto known = tooLow;
    for (std::size_t i = 0; i < cooked.size(); ++i) {
        const bool met = guest.SmellData.dish[i] <= cooked[i];
        guest.SmellData.verdict.met[COLOUR + i] = met;
        tooLow[i] = tooLow[i] || !met;
    }
    if (tooLow != known) PetManagerData->refreshTab(ManageTab::menu);
}

}  // namespace

CTSearchCenterModule::CTSearchCenterModule() : Street(*CTSearchPath) {}

// ---- opening and closing ----

void CTSearchCenterModule::OpenSearchPath() {
    collectBills();
    reportAllGone();
    GuestData->forgetGuests();
    sinceStaffTalked = sinceReport = 0;
    canServe = true;
    if (!openStreet(tickTime, [this] { tick(); })) return;
    CTSearchPath->OpenSearch();
    CTJianBaoData->reset();
    PetManagerData->refreshTab(ManageTab::customers);
}

// Bills all guests who have been served, before the room is cleared.
void CTSearchCenterModule::collectBills() {
    wire::CUpdateCustomer bills;
    for (Customer* guest : everybody())
        if (guest->stage >= Customer::eating && guest->stage <= Customer::paying) guests::addBill(bills, *guest);
    guests::send(std::move(bills));
}

// Reports all guests as gone when the restaurant restarts. The server has kept it open, and would go on waiting for
// them.
void CTSearchCenterModule::reportAllGone() {
    wire::CUpdateCustomer request;
    for (const Customer* guest : everybody())
        if (guest->stage != Customer::billed) guests::addReport(request, guest->record, customers::gone);
    for (const CustomerTeam& team : GuestData->GukeTeamMsg) {
        for (const auto& guest : team) guests::addReport(request, guest, customers::gone);
    }
    guests::send(std::move(request));
}

void CTSearchCenterModule::CloseSearchPath(bool exit) {
    if (!exit) {
        collectBills();
        CTSearchPath->SeedCloseZelk();
    }
    RoleData->player_info.business = false;
    closeStreet();
    GuestData->forgetGuests();
    QvSound->clearMapScaleSound();
}

void CTSearchCenterModule::tick() {
    // Without dishes or staff the server sends no guests, so the check at the door never runs. This check tells
    // the player.
    if (std::exchange(canServe, whatIsMissing().empty()) && !canServe) sayWhatIsMissing();
    createGukeToMap();
    sinceStaffTalked += tickTime;
    if (sinceStaffTalked >= staffTalkTime && RoleData->player_info.guide >= CTGuideManageModule::UpLevel_Guide) {
        sinceStaffTalked = 0;
        PetManagerData->addPetTalkData();
        if (Define->ButtonTalkData.add(TalkQueues::staffChatter))
            QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
        guests::refreshComments(ManageTab::staff);
    }
    sinceReport += tickTime;
    if (sinceReport >= reportTime) {
        sinceReport = 0;
        CTJianBaoData->addJianBaoLayer();
    }
}

// ---- the guests ----

void CTSearchCenterModule::createGukeToMap() {
    auto& announced = GuestData->GukeTeamMsg;
    if (announced.empty() || Path_Table.empty()) return;
    const CustomerTeam records = std::move(announced.front());
    announced.pop_front();
    const auto isHere = [this](const auto& record) { return findGuest(record.id()) != nullptr; };
    if (!isSound(records) || std::ranges::any_of(records, isHere)) {
        engine::log("a party of {} guests makes no sense, and is sent away", records.size());
        wire::CUpdateCustomer request;
        for (const auto& record : records)
            if (!isHere(record)) guests::addReport(request, record, customers::gone);
        return guests::send(std::move(request));
    }
    // Removes the front loop, whichever one was drawn: the table only limits how many parties set out at once. So a
    // party may walk the same loop as the one before it.
    const Loop loop = Path_Table[engine::randomBetween(0, std::ssize(Path_Table) - 1)];
    Path_Table.pop_front();
    for (Customer& guest : spawn(records, loop).members) {
        getFoodData(guest);
        const int model = guest.record.model_id();
        guest.NameStr = drawName(ConfigData->st_customer_name.find(model), model, engine::randomBetween);
    }
}

double CTSearchCenterModule::stepTime() const { return guestStep(PetManagerData->PetTeam_Skill.Guke_Sudu_M); }

// The first guest at the door decides for his whole party. Once one of them has found no table, the others don't try.
GuestBubble CTSearchCenterModule::admit(Customer& guest) {
    GuestTeam& team = guest.team;
    if (team.admission == GuestTeam::undecided) {
        team.admission = CheckTeamPerson() && CheckChapterMeiLi() ? GuestTeam::welcome : GuestTeam::refused;
        team.firstAtDoor = &guest;
    }
    if (team.admission == GuestTeam::refused) return GuestBubble::refused;
    if (team.admission == GuestTeam::welcome && room.AllocationSitPos(guest)) return GuestBubble::none;
    team.admission = GuestTeam::noTable;
    return GuestBubble::noTable;
}

void CTSearchCenterModule::enter(Customer& guest) {
    CustomerTalk& talk = lookAround(guest, room.AllocationSitPos(guest).value_or(TilePoint()));
    if (guest.is_money) {
        turnBack(guest);
    } else {
        if (guest.team.firstAtDoor == &guest)
            QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::welcome);
        judgeDish(talk);
        CTJianBaoData->countGuest(talk.SmellData.verdict);
        const bool pleased = talk.SmellData.verdict.met[ENVIRONMENT];
        guest.walker->showQiPaoUI(pleased ? GuestBubble::environmentGood : GuestBubble::environmentBad);
        GuestData->addTalkData(guest.id(), COMMENT_ENVIRONMENT, pleased ? 1 : 2);
        room.addGukeData(guest);
    }
    PetManagerData->refreshTab(ManageTab::customers);
}

void CTSearchCenterModule::turnBack(Customer& guest) {
    GuestData->addTalkData(guest.id(), COMMENT_PAYING, 2);
    guest.walker->setLastActionToOn("sulk");
    guest.walker->showQiPaoUI(GuestBubble::tooExpensive);
    guest.walker->after(sulking, [this, &guest] {
        room.giveUpSeat(guest);
        goHome(guest);
    });
}

void CTSearchCenterModule::teamIsGone(const GuestTeam& team) {
    wire::CUpdateCustomer request;
    for (const Customer& guest : team.members) {
        guests::addReport(request, guest.record, customers::gone);
        GuestData->forget(guest.id());
    }
    guests::send(std::move(request));
}
