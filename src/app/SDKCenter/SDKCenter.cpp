#include "app/SDKCenter/SDKCenter.h"

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/QvExitTip.h"
#include "app/SDKCenter/SDKCenterAndroid.h"
#include "app/SDKCenter/SDKCenterIOS.h"
#include "app/TalkData/TalkDataHelp.h"
#include "app/events/LoginEvents.h"
#include "app/events/ShopEvents.h"
#include "app/public/QvFileUtils.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LoginTexts.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/Strings.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"

using engine::Value;

namespace {

constexpr const char* callbacks[] = {"onSDKLoginSuccess",  "onSDKPayResult", "onGameExit",
                                     "onLoginOut",         "onBackCall",     "onShareWeChatSuccess",
                                     "onDownloadCallback", "onDownloadErr"};

enum PayResult { paid = 0, failed = 1, closedByPlayer = 2, beingConfirmed = 3 };
enum ReportType { playerCreated = 1, playerLoggedIn = 2, accountBound = 100 };

// Channels whose SDK has a logout. Those given as numbers have no name in platform_enum.
constexpr int channelsWithLogout[] = {72, 80, SDKCenterModule::publisher_c};
constexpr int iosChannelWithLogout = 133;

int buildChannel() { return static_cast<int>(engine::platform.global("info")["platform"].integer()); }

const Value& address(std::string_view name) {
    return engine::platform.global(QvFileUtilsModule::getOriginInfoPath())[name];
}

PlatformLogin loginFrom(const Value& record) {
    return {.RoleID = record["RoleID"].text(),
            .NickName = record["NickName"].text(),
            .accessToken = record["accessToken"].text(),
            .platform = record["platform"].text("0"),
            .U9_channel = record["U9_channel"].text(),
            .U9_subchannel = record["U9_subchannel"].text(),
            .U9_plat = record["U9_plat"].text(),
            .U9_uuid = record["U9_uuid"].text(),
            .ext1 = record["ext1"].text(),
            .ext2 = record["ext2"].text()};
}

// A desktop has no store accounts, so its player is a guest. The guest's id is kept on the device, since nothing else
// leads back to his restaurant.
Value guestRecord() {
    return Value::Map{{"RoleID", engine::settings.getText("user_id")},
                      {"platform", std::to_string(SDKCenterModule::japan_edition)},
                      {"ext1", "0"}};
}

Value eventRecord(const SDKCenterModule::Fields& fields, int type) {
    Value record = Value::Map(fields.begin(), fields.end());
    record["type"] = type;
    return record;
}

StoreAnswer meaningOf(std::int64_t outcome) {
    if (outcome == paid) return StoreAnswer::paid;
    return outcome == beingConfirmed ? StoreAnswer::beingConfirmed : StoreAnswer::notPaid;
}

void declinePurchase() {
    Alert->show(Language->pay_not_oepn);
    QvEventCenter->DispichEvent(QvEvent::storeAnswered, StoreAnswer::notPaid);
}

}  // namespace

SDKCenterModule::SDKCenterModule() {
    if (engine::platform.name == "android") bridge = SDKCenterAndroid::call;
    if (engine::platform.name == "ios") bridge = SDKCenterIOS::call;
    offerCallbacks();
}

SDKCenterModule::~SDKCenterModule() {
    for (const char* name : callbacks) engine::platform.withdraw(name);
}

std::optional<Value> SDKCenterModule::checkToDo(std::string_view operation, const Value& record) const {
    if (!bridge) return std::nullopt;
    return bridge(operation, record);
}

std::string SDKCenterModule::textOf(std::string_view operation) const {
    const auto answer = checkToDo(operation);
    return answer ? answer->text() : "";
}

// ---- the account ----

PlatformLogin SDKCenterModule::guest() { return loginFrom(guestRecord()); }

int SDKCenterModule::platform() const { return static_cast<int>(engine::parseNumber(login.platform).value_or(0)); }

void SDKCenterModule::onSDKLogin() {
    if (checkToDo("onSDKLogin")) return;
    engine::Loop::current()->atFrameEnd([] { engine::platform.call("onSDKLoginSuccess", guestRecord()); });
}

void SDKCenterModule::onSDKLoginOut() {
    const int channel = buildChannel();
    int account = platform() == korea_facebook || platform() == korea_google ? platform() : no_channel;
    if (std::ranges::count(channelsWithLogout, channel) ||
        (channel == iosChannelWithLogout && engine::platform.name == "ios"))
        account = channel;
    // The phone answers with onLoginOut once it is done.
    if (account != no_channel && checkToDo("onSDKLoginOut", Value::Map{{"platform", account}})) return;
    MyApp->restart();
}

void SDKCenterModule::dataReset() {
    payItem = {};
    login = {.platform = "0",
             .U9_channel = login.U9_channel,
             .U9_subchannel = login.U9_subchannel,
             .U9_plat = login.U9_plat,
             .U9_uuid = login.U9_uuid,
             .ext1 = login.ext1,
             .ext2 = login.ext2};
}

void SDKCenterModule::bindingAccount() { checkToDo("bindingAccount", Value::Map{{"serverId", RoleData->server_id}}); }

void SDKCenterModule::inviteFriends() {
    const int player_id = RoleData->player_info.player_id;
    checkToDo("inviteFriends",
              Value::Map{{"serverId", RoleData->server_id}, {"roleId", player_id}, {"player_id", player_id}});
}

// ---- payment ----

void SDKCenterModule::onSDKPay(const Purchase& purchase) {
    const std::string server = address("android_pay_server").text();
    if (engine::platform.name == "android" && server.empty()) {
        engine::log("origin_info has no android_pay_server: nobody would hear of a purchase");
        return declinePurchase();
    }
    payItem = purchase;
    const auto taken = checkToDo("onSDKPay", Value::Map{{"serverId", purchase.serverId},
                                                        {"user_id", purchase.user_id},
                                                        {"roleId", purchase.user_id},
                                                        {"roleName", purchase.roleName},
                                                        {"roleLv", purchase.roleLv},
                                                        {"productId", purchase.productId},
                                                        {"productName", purchase.productName},
                                                        {"productDesc", purchase.productDesc},
                                                        {"money", purchase.money},
                                                        {"orderID", purchase.orderID},
                                                        {"foreign_money", purchase.foreign_money},
                                                        {"serverName", RoleData->server_name},
                                                        {"vipLevel", RoleData->vip_info.vip_level},
                                                        {"diamond", std::to_string(RoleData->player_info.pink_diamond)},
                                                        {"android_pay_server", server}});
    if (!taken) declinePurchase();
}

// ---- reports ----

void SDKCenterModule::setEventInfo(const Fields& fields, int type) {
    if (edition().tellsPublisher) checkToDo("setEventInfo", eventRecord(fields, type));
}

void SDKCenterModule::onSDKEvent(const Fields& fields, int type) {
    if (edition().tellsStore) checkToDo("onSDKEvent", eventRecord(fields, type));
}

void SDKCenterModule::reportPage(int page) {
    if (edition().tellsPublisher) setUserInfo("", "", page);
}

void SDKCenterModule::setUserInfo(std::string_view name, std::string_view level, std::optional<int> type) {
    const auto& player = RoleData->player_info;
    const bool takesPushes = type == playerCreated || type == playerLoggedIn || type == accountBound;
    checkToDo("setUserInfo", Value::Map{{"name", name},
                                        {"lv", level},
                                        {"serverId", std::to_string(RoleData->server_id)},
                                        {"serverName", RoleData->server_name},
                                        {"roleId", std::to_string(player.player_id)},
                                        {"player_id", std::to_string(player.player_id)},
                                        {"user_id", RoleData->user_id},
                                        {"nVIP", std::to_string(RoleData->vip_info.vip_level)},
                                        {"nRMBCoin", std::to_string(player.pink_diamond)},
                                        {"create_time", std::to_string(RoleData->create_time)},
                                        {"push_url", takesPushes ? address("push_url").text() : ""},
                                        {"type", type.value_or(playerLoggedIn)}});
}

void SDKCenterModule::inHomeScene() {
    checkToDo("inHomeScene",
              Value::Map{{"serverId", std::to_string(RoleData->server_id)}, {"user_id", RoleData->user_id}});
}

// ---- leaving ----

void SDKCenterModule::onSDKExit() {
    if (buildChannel() == publisher_c) return onCloseGame();
    const auto phoneAsks = checkToDo("onSDKExit");
    if (!phoneAsks || !phoneAsks->truth()) QvExitTip::onExit();
}

// ---- the device ----

std::string SDKCenterModule::getDeviceId() const {
    return engine::platform.name == "windows" ? "windows" : textOf("getDeviceId");
}

void SDKCenterModule::setPushState(std::string_view type, bool isPush) {
    checkToDo("setPushState", Value::Map{{"type", type}, {"isPush", isPush}});
}

void SDKCenterModule::onOpenReportUrl(const std::string& url) {
    if (!checkToDo("onOpenReportUrl", Value::Map{{"url", url}})) engine::platform.openBrowser(url);
}

void SDKCenterModule::shareToWeChat(const std::string& title, const std::string& desc, const std::string& type,
                                    const std::string& url) {
    checkToDo("shareToWeChat", Value::Map{{"title", title}, {"desc", desc}, {"type", type}, {"url", url}});
}

bool SDKCenterModule::downloadOneAsset(const std::string& local_path, const std::string& remote_url) {
    return checkToDo("downloadOneAsset", Value::Map{{"local_path", local_path}, {"remote_url", remote_url}})
        .has_value();
}

// ---- what the phone answers ----

void SDKCenterModule::offerCallbacks() {
    const auto offer = [](const char* name, std::function<void(const Value&)> callback) {
        engine::platform.offer(name, [callback = std::move(callback)](const Value& result) {
            callback(result);
            return Value();
        });
    };
    offer("onSDKLoginSuccess", [this](const Value& result) { onSDKLoginSuccess(result); });
    offer("onSDKPayResult", [this](const Value& result) { onSDKPayResult(result); });
    offer("onGameExit", [](const Value&) { MyApp->exit(); });
    offer("onLoginOut", [](const Value&) { MyApp->restart(); });
    offer("onBackCall", [](const Value&) { QvExitTip::onExit(); });
    offer("onShareWeChatSuccess", [](const Value&) { QvEventCenter->DispichEvent(QvEvent::WeChatShareSuccess); });
    offer("onDownloadCallback", [this](const Value& result) { onDownloadCallback(result); });
    offer("onDownloadErr", [this](const Value& result) {
        const auto record = parseResult(result);
        onDownloadErr(record ? (*record)["err"].text() : "");
    });
}

// Android sends records as texts.
std::optional<Value> SDKCenterModule::parseResult(const Value& result) const {
    if (engine::platform.name != "android") return result.isMap() ? std::optional(result) : std::nullopt;
    auto record = engine::fromJson(result.text());
    if (record && !record->isMap()) record.reset();
    return record;
}

void SDKCenterModule::onSDKLoginSuccess(const Value& result) {
    const auto record = parseResult(result);
    if (!record) {
        return Alert->showInTurn(Language->updater.sdk_login_error, AlertModule::TYPE_YES_NO,
                                 [](bool again) { again ? MyApp->restart() : MyApp->exit(); });
    }
    DyHeadIcon->SetSDKCententData(login);
    login = loginFrom(*record);
    const PlatformLogin now = login;  // a copy, since a listener may restore the previous login
    QvEventCenter->DispichEvent(QvEvent::SDKLoginSuccess);
    QvEventCenter->DispichEvent(QvEvent::UpdateBinding, now);
}

void SDKCenterModule::onSDKPayResult(const Value& result) {
    const auto record = parseResult(result);
    if (!record) engine::log("the phone's answer to a purchase cannot be read");
    const auto outcome = record ? (*record)["payResult"].integer(failed) : std::int64_t{failed};
    if (outcome == paid) TalkDataHelp->onChargeSuccess(payItem.orderID);
    QvEventCenter->DispichEvent(QvEvent::storeAnswered, meaningOf(outcome));
}

void SDKCenterModule::onDownloadCallback(const Value& result) {
    const auto record = parseResult(result);
    if (!record) return onDownloadErr("the phone's report of a download cannot be read");
    const auto bytes = [&](const char* name) {
        return static_cast<std::uint64_t>(std::max<std::int64_t>(0, (*record)[name].integer()));
    };
    downloadInfo = {(*record)["name"].text(), bytes("current"), bytes("total"), (*record)["isComp"].truth()};
    QvEventCenter->DispichEvent(QvEvent::DownloadUpdate);
}

void SDKCenterModule::onDownloadErr(const std::string& error) {
    downloadeErr = error;
    QvEventCenter->DispichEvent(QvEvent::DownloadErr);
}
