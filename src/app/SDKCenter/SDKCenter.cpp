#include "app/SDKCenter/SDKCenter.h"

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvExitTip.h"
#include "engine/Strings.h"
#include "engine/files/Settings.h"

int SDKCenterModule::platform() const { return static_cast<int>(engine::parseNumber(login.platform).value_or(0)); }

void SDKCenterModule::onSDKLogin() {
    login = {.RoleID = engine::settings.getText("user_id"),
             .platform = QV_COUNTRY == Country::China ? "0" : std::to_string(japan_edition),
             .ext1 = "0"};
    QvEventCenter->DispichEvent(QvEvent::SDKLoginSuccess);
}

void SDKCenterModule::setEventInfo(Fields fields, int type) {
    if (QV_COUNTRY == Country::Japan) report("setEventInfo", std::move(fields), type);
}

void SDKCenterModule::onSDKEvent(Fields fields, int type) {
    if (QV_COUNTRY == Country::Korea) report("onSDKEvent", std::move(fields), type);
}

void SDKCenterModule::setUserInfo(std::string_view name, std::string_view level, int type) {
    const auto& player = RoleData->player_info;
    report("setUserInfo",
           {{"name", std::string(name)},
            {"lv", std::string(level)},
            {"serverId", std::to_string(RoleData->server_id)},
            {"serverName", RoleData->server_name},
            {"player_id", std::to_string(player.player_id)},
            {"user_id", RoleData->user_id},
            {"nVIP", std::to_string(RoleData->vip_info.vip_level)},
            {"nRMBCoin", std::to_string(player.pink_diamond)},
            {"create_time", std::to_string(RoleData->create_time)}},
           type);
}

void SDKCenterModule::onSDKExit() { QvExitTip::onExit(); }

void SDKCenterModule::onSDKLoginOut() { MyApp->restart(); }

void SDKCenterModule::report(std::string_view operation, Fields fields, int type) const {
    if (!bridge) return;
    fields["type"] = std::to_string(type);
    bridge(operation, fields);
}
