#include "app/DataCenter/RoleData.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/Log.h"
#include "error_message.pb.h"
#include "login.pb.h"
#include "player.pb.h"

namespace {

// Numbers of the reports that the platform wants when the player reaches these levels.
constexpr int atLevel100 = 7, atLevel500 = 8;

void onReconnect(const wire::SReconnect& msg) {
    if (msg.ret() != wire::SUCCESS)
        return Alert->showInTurn(Language->err.msg_reconnect_failed, AlertModule::TYPE_OK,
                                 [](bool) { MyApp->restart(); });
    NetEngine->checkMsgPool();

    auto& player = RoleData->player_info;
    if (msg.has_server_time()) RoleData->server_time = msg.server_time();
    if (msg.has_pink_diamond()) player.pink_diamond = msg.pink_diamond();
    if (msg.has_blue_diamond()) player.blue_diamond = msg.blue_diamond();
    if (msg.has_exp()) player.exp = msg.exp();
    if (msg.has_gold()) player.gold = msg.gold();
    if (msg.has_zelk_coin()) player.zelk_coin = msg.zelk_coin();
    if (msg.has_adorn_coin()) player.adorn_coin = msg.adorn_coin();
    if (msg.has_charge()) player.charge = msg.charge();
    if (msg.has_level()) player.level = msg.level();
    if (msg.has_ad_coin()) player.ad_coin = msg.ad_coin();
    if (msg.has_vip_level()) RoleData->vip_info.vip_level = msg.vip_level();

    QvEventCenter->DispichEvent(QvEvent::GCEchange);
    QvEventCenter->DispichEvent(QvEvent::ReconnectSuccess);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    NetEngine->startHeartBeat();
}

void gainExp(std::int64_t exp) {
    const std::int64_t before = std::exchange(RoleData->player_info.exp, exp);
    QvEventCenter->DispichEvent(QvEvent::updataExpTx, {.add_player_exp = exp - before});
}

void onChangeLevel(const wire::SChangeLevel& msg) {
    auto& player = RoleData->player_info;
    player.level = msg.cur_level();
    gainExp(msg.cur_exp());
    QvEventCenter->DispichEvent(QvEvent::GCEchange);  // with a higher level the player can hold more gold
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);

    SDKCenter->setEventInfo(
        {{"restrantLevel", std::to_string(player.ct_level)}, {"playerLevel", std::to_string(player.level)}}, 104);
    if (player.level != 100 && player.level != 500) return;
    SDKCenter->onSDKEvent({{"username", player.name}, {"userid", RoleData->user_id}},
                          player.level == 100 ? atLevel100 : atLevel500);
}

// Logs the reply to a debug command. No screen sends such commands.
template <class Reply>
void onCheat(const Reply& msg) {
    engine::log("{}: {}", Reply::descriptor()->name(), msg.ret() == wire::SUCCESS ? "done" : "refused");
}

// Handles the messages about the player's level and about resumed sessions.
struct PlayerCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<PlayerCtrl>);

}  // namespace

void PlayerCtrl::init() {
    on<wire::SReconnect>(onReconnect);
    on<wire::SSetGuide>([](const auto&) {});
    on<wire::SChangeLevel>(onChangeLevel);
    on<wire::SChangeExp>([](const auto& msg) { gainExp(msg.cur_exp()); });
    on<wire::SCheatReward>(onCheat<wire::SCheatReward>);
    on<wire::SCheatUpdatePlayer>(onCheat<wire::SCheatUpdatePlayer>);
}
