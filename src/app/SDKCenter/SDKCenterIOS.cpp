#include "app/SDKCenter/SDKCenterIOS.h"

#include <map>
#include <string>

#include "engine/Platform.h"

using engine::platform;
using engine::Value;

namespace SDKCenterIOS {

namespace {

using Callbacks = std::map<std::string, const char*>;  // key of the argument, function of the game

struct Method {
    const char *type, *name;
    Callbacks callbacks = {};
    const char* onlyWith = nullptr;  // if given, the build setting that must be 1 for the call
};

const char* const kit = "IOS_SDK";

const std::map<std::string_view, Method> methods{
    {"onSDKLogin",
     {kit,
      "iosSDKLogin",
      {{"LoginSuccessFunction", "onSDKLoginSuccess"},
       {"LogoutSuccessFunction", "onLoginOut"},
       {"ShareWeChatSuccess", "onShareWeChatSuccess"}}}},
    {"onSDKLoginOut", {kit, "iosSDKLoginOut"}},
    {"onSDKPay", {kit, "iosSDKPay", {{"PayResultFunction", "onSDKPayResult"}}}},
    {"setPushState", {"PushTest", "setPush"}},
    {"inHomeScene", {kit, "inHomeScene"}},
    {"setUserInfo", {kit, "setUserInfo"}},
    {"setEventInfo", {kit, "setEventInfo"}},
    {"onSDKEvent", {kit, "onSDKEvent"}},
    {"onOpenReportUrl", {kit, "onOpenReportUrl"}},
    {"onCallGoogleLoginUI", {kit, "onCallGoogleLoginUI"}},
    {"onCallFaceBookLoginUI", {kit, "onCallFaceBookLoginUI"}},
    {"onSDKFuncExt", {kit, "onSDKFuncExt"}},
    {"updateClient", {kit, "updateClient"}},
    {"shareToWeChat", {"weiXinFenXiang", "share"}},
    {"onSdkShare", {kit, "onSdkShare"}},
    {"bindingAccount", {kit, "IOSSDKBindingAccount", {}, "QV_SHOW_BINDING"}},
    {"inviteFriends", {kit, "IOSSDKinviteFriends"}},
};

std::string textOf(const char* method, const char* field) {
    const auto answer = platform.callStatic({kit, method});
    return answer ? (*answer)[field].text() : "";
}

}  // namespace

std::optional<Value> call(std::string_view operation, const Value& record) {
    if (operation == "onSDKExit") return false;
    if (operation == "getIDFA") return textOf("GetIDFA", "idfa");
    if (operation == "getDeviceId" || operation == "getIMEI") return textOf("GetUDID", "udid");

    const auto found = methods.find(operation);
    if (found == methods.end()) return std::nullopt;
    const Method& method = found->second;
    if (method.onlyWith && platform.global(method.onlyWith).integer() != 1) return Value();
    engine::Platform::StaticCall call{method.type, method.name};
    if (!record.isAbsent()) call.arguments.push_back(record);
    for (const auto& [key, function] : method.callbacks) {
        // The function is looked up only when the phone answers, since the game may have restarted by then.
        call.functions[key] = [function = function](const Value& result) {
            const auto answer = platform.call(function, result);
            return answer ? *answer : Value();
        };
    }
    platform.callStatic(call);
    return Value();
}

}  // namespace SDKCenterIOS
