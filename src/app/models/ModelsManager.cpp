#include "app/models/ModelsManager.h"

#include "activity.pb.h"
#include "adorn.pb.h"
#include "advert.pb.h"
#include "app/DataCenter/DyDataManager.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/Requests.h"
#include "app/public/ServerTime.h"
#include "chat.pb.h"
#include "friend.pb.h"
#include "league.pb.h"
#include "mail.pb.h"
#include "menu.pb.h"
#include "mission.pb.h"
#include "pet.pb.h"
#include "player.pb.h"
#include "reward.pb.h"
#include "rules/Days.h"
#include "scene.pb.h"
#include "shop.pb.h"
#include "sign.pb.h"

namespace {

constexpr bool inBackground = false;

template <class Request>
void send(bool waiting = true) {
    NetEngine->sendMessage(Request(), waiting);
}

int thisWeek() { return days::weekOf(days::dayOf(ServerTime->shiftedNow())); }

}  // namespace

ModelsManagerModule::ModelsManagerModule() {
    for (const auto make : MessageHandlers::all()) models.push_back(make());
    events.on(QvEvent::Restarting, [this] { clean(); });
    events.on(QvEvent::NewDayOnServer, [this] {
        DyDataManager->updateDay();
        // The device may have slept through Monday.
        requestUpdateDay(std::exchange(week, thisWeek()) != thisWeek());
    });
    events.on(QvEvent::ResetHourOnServer, [this](int hour) {
        DyDataManager->updateDaySetTime(hour);
        requestUpdateDaySetTime(hour);
    });
}

ModelsManagerModule::~ModelsManagerModule() = default;

void ModelsManagerModule::init() {
    for (const auto& model : models) model->init();
}

void ModelsManagerModule::clean() {
    for (const auto& model : models) model->clean();
}

void ModelsManagerModule::requestInit() {
    week = thisWeek();
    send<wire::CGetLoginWorldMessage>(inBackground);
    send<wire::CGetLoginGuildMessage>(inBackground);
    send<wire::CGetAllFriendMessage>(inBackground);
    send<wire::CChatData>();
    send<wire::CPayData>();
    send<wire::CMailList>();
    send<wire::CActiveList>();
    send<wire::CGetShopOddsInfo>();
    send<wire::CGetDealerItemInfo>();
    send<wire::CGetSiginInfo>();
    send<wire::CGetSignInfo2>();
    send<wire::CGetMallInfo>();
    send<wire::CGetADInfo>();
    send<wire::CGetAllHeads>();
    send<wire::CGetFriendInfo>();
    send<wire::CGetRecommendFriends>();
    send<wire::CGetThemeLeagueInfo>();
    send<wire::CGetResidentPayInfo>();
    send<wire::CGetUUIDPayInfo>();
    for (int mission_class = MISSION_TYPE_MAIN; mission_class <= MISSION_TYPE_LIMIT; ++mission_class)
        requests::missions(mission_class);
    for (int shop = Adorn_Type; shop <= Relish_Type; ++shop) requests::shop(shop);
    send<wire::CGetAllAdorn>(inBackground);
    send<wire::CGetAllMenu>();
    send<wire::CGetAllProp>();
    send<wire::CGetAllPets>();
    send<wire::CGetTeam>();  // after the pets, whose skills it needs
    send<wire::CGetAllMainMenu>();
    send<wire::CSetBusiness>();       // the restaurant begins closed
    send<wire::CGetMainSceneInfo>();  // its answer opens the main scene
    send<wire::CGetSelfDan>();
}

void ModelsManagerModule::requestUpdateDay(bool newWeek) {
    send<wire::CGetSiginInfo>();
    send<wire::CGetMallInfo>();
    send<wire::CGetSignInfo2>();
    send<wire::CGetFriendInfo>();
    requests::missions(MISSION_TYPE_EVERY);
    if (newWeek) requests::missions(MISSION_TYPE_WEEK);
    requests::shop(Toy_Type);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, PRESENT_REDPOINT);
}

void ModelsManagerModule::requestUpdateDaySetTime(int reset_time) {
    if (reset_time != ServerTime->resetFour) return;
    requests::shop(Material_Type);
    requests::shop(Relish_Type);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MARKET_REDPOINT);
}
