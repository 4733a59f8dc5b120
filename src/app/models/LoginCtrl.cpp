#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/OwnRestaurants.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/TalkData/TalkDataHelp.h"
#include "app/Ways.h"
#include "app/events/LoginEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/models/ModelsManager.h"
#include "app/models/OwnAccount.h"
#include "app/net/ErrorText.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"
#include "engine/files/Settings.h"
#include "engine/net/Http.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "player.pb.h"

namespace {

void restart(bool) { MyApp->restart(); }

void nameAccount(wire::CLogin& request) {
    request.set_user_id(RoleData->user_id);
    request.set_platform(RoleData->platform);
    request.set_token(SDKCenter->login.accessToken);
    request.set_server_id(RoleData->server_id);
    request.set_machine_info(RoleData->machine_info);
    request.set_table_md5(RoleData->data_md5);
    request.set_fight_md5(RoleData->fight_md5);
    request.set_edition(std::string(edition().name));
}

// Returns how the client's tables and code differ from the server's. Developers are told, as the effects of a
// difference look like faults of the game.
std::string differenceToServer() {
    const auto& texts = Language->loginui;
    const RoleDataModule& role = *RoleData;
    std::string difference;
    if (role.data_md5 != role.sdata_md5) difference += texts.do_not_sync_table(role.data_md5, role.sdata_md5);
    if (role.fight_md5 != role.sfight_md5) difference += texts.do_not_sync_fighting(role.fight_md5, role.sfight_md5);
    return difference;
}

// Reports to the publisher that a player has entered the game. Nothing in the game waits for it.
void JapanLoginHttp(bool isNew) {
    const std::string address = engine::platform.global("origin_info")["install_log"].text();
    if (address.empty()) return;
    const auto query = engine::queryText({{"user_id", std::to_string(RoleData->player_info.player_id)},
                                          {"segment_id", engine::platform.name == "ios" ? "11" : "21"},
                                          {"type", isNew ? "1" : "2"}});
    engine::http.get(address + '?' + query, [](const engine::HttpReply& reply) {
        if (reply.status != 200) engine::log("the install log did not answer: {}", reply.statusText);
    });
}

void onKickOff(const wire::SKickOff& msg) {
    QvEventCenter->DispichEvent(QvEvent::CloseBusiness, true);
    const auto reason = msg.has_reason() ? error_message_string(msg.reason()) : std::nullopt;
    Alert->showInTurn(reason.value_or(Language->msg_kick_off), AlertModule::TYPE_OK,
                      [elsewhere = msg.reason() == wire::LOGGED_IN_ELSEWHERE](bool) {
                          if (elsewhere) return SDKCenter->onSDKLoginOut();
                          MyApp->restart();
                      });
}

// Handles the messages about logging in, and about being logged out by the server.
struct LoginCtrl : MessageHandlers {
    void init() override;
    void onLogin(const wire::SLogin& msg);
    void enter(const wire::SLogin& msg);
    void createPlayer(const wire::SLogin& msg);
    void report(const wire::PlayerInfo& player);
    void onLoginFailed();

    bool new_player = false;  // being created
};

const MessageHandlers::Offer offer(makes<LoginCtrl>);

}  // namespace

void LoginCtrl::init() {
    on<wire::SLogin>([this](const auto& msg) { onLogin(msg); });
    on<wire::SFirstPack>([](const auto&) { NetEngine->startHeartBeat(); });
    on<wire::SGuestBind>(OwnAccount::bindingAnswered);
    on<wire::SKickOff>(onKickOff);
    onSuccess<wire::SOfflineReward>([](const wire::SOfflineReward& msg) {
        const bool earned = msg.gold() > 0 || msg.scene_exp() > 0 || msg.player_exp() > 0;
        if (earned && RoleData->player_info.hasFinishedGuide())
            Ways::offlineEarnings(msg.gold(), msg.scene_exp(), msg.player_exp());
    });
    onSuccess<wire::SGetInheritCode>([](const wire::SGetInheritCode& msg) {
        Alert->showGoodNews(Language->loginui.inherit_code(msg.inherit_code()));
    });
    NetEngine->nameAccount = nameAccount;
    NetEngine->onLoginFailed = [this] { onLoginFailed(); };
}

void LoginCtrl::onLogin(const wire::SLogin& msg) {
    Define->login_OK = true;
    switch (msg.ret()) {
        case wire::SUCCESS:
            return enter(msg);
        case wire::CREATE_PLAYER:
            return createPlayer(msg);
        default:
            return ErrMessage->show(msg.ret());
    }
}

void LoginCtrl::enter(const wire::SLogin& msg) {
    // The player may have gone to another server instead of naming a restaurant on this one.
    if (NetEngine->answeredRequest<wire::CLogin>()) new_player = false;
    RoleData->sdata_md5 = msg.table_md5();
    RoleData->sfight_md5 = msg.fight_md5();
    RoleData->has_login = true;
    OwnAccount::remember(msg.user_id());
    RoleData->server_time = msg.server_time();
    ServerTime->setTime(msg.server_time());
    ServerTime->reset();
    NetEngine->sendMessage(wire::CFirstPack());
    OwnRestaurants::remember(RoleData->server_id);

    const wire::PlayerInfo& from = msg.player_info();
    auto& player = RoleData->player_info;
    player.player_id = from.player_id();
    player.name = from.name();
    player.level = from.level();
    player.icon_id = from.icon_id();
    player.exp = from.exp();
    player.gold = from.gold();
    player.zelk_coin = from.zelk_coin();
    player.adorn_coin = from.adorn_coin();
    player.pink_diamond = from.pink_diamond();
    player.blue_diamond = from.blue_diamond();
    player.charge = from.charge();
    player.guide = from.guide();
    player.business = from.business();
    player.ad_coin = from.ad_coin();
    player.friend_point = from.friend_point();
    if (from.has_help_reward()) DyHelper->setHelpReward(from.help_reward());
    DyPersent->month_card = from.month_card();
    DyPersent->week_card = from.week_card();
    RoleData->vip_info = {msg.vip_info().vip_level(), msg.vip_info().is_get_daily_reward(),
                          msg.vip_info().vip_rewarded()};
    RoleData->create_time = from.create_time();

    report(from);
    OwnAccount::finishBinding();
    const std::string difference = engine::platform.global("DEBUG").integer() >= 2 ? differenceToServer() : "";
    if (difference.empty()) return ModelsManager->requestInit();
    Alert->showInTurn(difference, AlertModule::TYPE_OK, [](bool) { ModelsManager->requestInit(); });
}

void LoginCtrl::report(const wire::PlayerInfo& player) {
    const std::string level = std::to_string(player.level());
    const bool isNew = std::exchange(new_player, false);
    if (isNew) {
        SDKCenter->setUserInfo(player.name(), level, 1);
        SDKCenter->onSDKEvent({{"username", player.name()}, {"userid", RoleData->user_id}}, 1);
    } else {
        SDKCenter->setUserInfo(player.name(), level, 2);
        SDKCenter->setEventInfo({{"username", player.name()}}, 102);
    }

    TalkDataHelp->setAccount(RoleData->user_id);
    TalkDataHelp->setAccountName(player.name());
    TalkDataHelp->setLevel(player.level());
    TalkDataHelp->setGameServer(std::to_string(RoleData->server_id));

    if (edition().hasSupportButton) engine::settings.set("player_id", player.player_id());  // for support requests
    if (edition().tellsPublisher) JapanLoginHttp(isNew);
}

void LoginCtrl::createPlayer(const wire::SLogin& msg) {
    OwnAccount::remember(msg.user_id());
    new_player = true;
    SDKCenter->setEventInfo({{"userid", RoleData->user_id}}, 101);
    engine::settings.set("UpLevelKey", true);
    engine::settings.set("Push_Message", true);
    QvEventCenter->DispichEvent(QvEvent::CreatePlayer);
    if (msg.moved_away()) Alert->showInTurn(Language->loginui.inherit_moved_away);
}

void LoginCtrl::onLoginFailed() {
    Define->login_OK = true;
    QvEventCenter->DispichEvent(QvEvent::LoginFailed);
    // The screen that creates a player can't go on without the connection; the list of servers can.
    if (new_player) return Alert->showInTurn(Language->loginui.login_server_connect_err, AlertModule::TYPE_OK, restart);
    Alert->show(Language->loginui.login_server_connect_err);
}
