#include "app/SDKCenter/SDKCenterAndroid.h"

#include <algorithm>
#include <map>
#include <vector>

#include "app/SDKCenter/SDKCenter.h"
#include "engine/Platform.h"

using engine::platform;
using engine::Value;

namespace SDKCenterAndroid {

namespace {

struct Classes {
    std::vector<int> channels;
    const char *sdk, *main, *push, *download;
};

const char* const downloadHelper = "com.tarvik.quor.DownloadHelper";
const char* const quor = "com.tarvik.quor.Quor";
const char* const quorReceiver = "com.tarvik.quor.QuorReceiver";

const Classes table[] = {
    {{SDKCenterModule::no_channel}, "com.tarvik.zelk.Zelk", quor, quorReceiver, downloadHelper},
    {{SDKCenterModule::publisher_a}, "com.tarvik.quor.rendosabrel1.SDKQuor", quor, quorReceiver, downloadHelper},
    {{SDKCenterModule::publisher_b}, "com.tarvik.quor.feyhold.SDKQuor", quor, quorReceiver, downloadHelper},
    {{SDKCenterModule::publisher_c},
     "com.tarvik.lomu.SDKZelk",
     "com.tarvik.lomu.Zelk",
     "com.tarvik.lomu.ZelkReceiver",
     "com.tarvik.lomu.DownloadHelper"},
    {{SDKCenterModule::korea_google, SDKCenterModule::korea_facebook, SDKCenterModule::japan_edition},
     "com.tarvik.zelk.SDKZelk",
     "com.tarvik.zelk.Zelk",
     "com.tarvik.zelk.ZelkReceiver",
     downloadHelper},
};
const Classes allOthers{{}, "com.tarvik.quor.SDKQuor", quor, quorReceiver, downloadHelper};

int channel() { return static_cast<int>(platform.global("info")["platform"].integer()); }

const Classes& classes() {
    for (const Classes& row : table) {
        if (std::ranges::count(row.channels, channel())) return row;
    }
    return allOthers;
}

struct Method {
    const char* Classes::* role;
    const char* name;
    const char* onlyWith = nullptr;  // if given, the build setting that must be 1 for the call
};

const std::map<std::string_view, Method> methods{
    {"onSDKLogin", {&Classes::sdk, "onSDKLogin"}},
    {"onSDKLoginOut", {&Classes::sdk, "onSDKLoginOut"}},
    {"onSDKPay", {&Classes::sdk, "onSDKPay"}},
    {"onCloseGame", {&Classes::sdk, "onCloseGame"}},
    {"setPushState", {&Classes::push, "setPushState"}},
    {"setUserInfo", {&Classes::main, "setUserInfo"}},
    {"setEventInfo", {&Classes::main, "setEventInfo"}},
    {"onSDKEvent", {&Classes::sdk, "onSDKEvent"}},
    {"onOpenReportUrl", {&Classes::main, "onOpenReportUrl"}},
    {"onCallGoogleLoginUI", {&Classes::sdk, "onCallGoogleLoginUI"}},
    {"onCallFaceBookLoginUI", {&Classes::sdk, "onCallFaceBookLoginUI"}},
    {"onSDKFuncExt", {&Classes::sdk, "onSDKFuncExt"}},
    {"updateClient", {&Classes::main, "updateClient"}},
    {"shareToWeChat", {&Classes::main, "shareToWeChat"}},
    {"shareToWeiBo", {&Classes::main, "shareToWeiBo"}},
    {"openUserCenter", {&Classes::sdk, "openUserCenter"}},
    {"onSdkShare", {&Classes::sdk, "onSdkShare"}},
    {"bindingAccount", {&Classes::sdk, "bindingAccount", "QV_SHOW_BINDING"}},
    {"inviteFriends", {&Classes::sdk, "inviteFriends", "QV_SHOW_INVITE_FACEBOOK"}},
    {"downloadOneAsset", {&Classes::download, "downloadSyn"}},
};

std::string textOf(const char* method) {
    const auto answer = platform.callStatic({classes().main, method, {}, "()Ljava/lang/String;"});
    return answer ? answer->text() : "";
}

// Returns whether the phone itself asks the player if he wants to leave.
bool onSDKExit() {
    switch (channel()) {
        case SDKCenterModule::no_channel:
        case SDKCenterModule::publisher_a:
        case SDKCenterModule::publisher_b:
        case SDKCenterModule::app_market:
        case SDKCenterModule::direct_alipay:
        case SDKCenterModule::publisher_a_english:
        case SDKCenterModule::korea_google:
        case SDKCenterModule::korea_facebook:
        case SDKCenterModule::direct_ios:
        case SDKCenterModule::japan_edition:
            return false;
        case SDKCenterModule::multi_channel:
            platform.callStatic({classes().sdk, "onSDKExit"});
            return true;
        default: {
            const auto answer = platform.callStatic({classes().main, "checkSDKExit", {}, "()I"});
            return answer && answer->integer() == 1;
        }
    }
}

}  // namespace

std::optional<Value> call(std::string_view operation, const Value& record) {
    if (operation == "onSDKExit") return onSDKExit();
    if (operation == "getIDFA") return "";
    if (operation == "getDeviceId") return textOf("getAndroidId");
    if (operation == "getIMEI") return textOf("getIMEI");

    const auto found = methods.find(operation);
    if (found == methods.end()) return std::nullopt;
    const Method& method = found->second;
    if (method.onlyWith && platform.global(method.onlyWith).integer() != 1) return Value();
    Value::List arguments;
    if (!record.isAbsent()) arguments.push_back(toJson(record));
    platform.callStatic({classes().*method.role, method.name, std::move(arguments)});
    return Value();
}

}  // namespace SDKCenterAndroid
