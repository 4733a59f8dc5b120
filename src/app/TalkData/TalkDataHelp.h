#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "engine/files/Value.h"

// Tells an analytics service what the player does. Without a service, which is the rule on a desktop, nothing happens.
class TalkDataHelpModule {
public:
    // An object of the analytics service, as a function that takes the name of an operation and its arguments.
    using Service =
        std::function<engine::Value(std::string_view operation, const std::vector<engine::Value>& arguments)>;
    struct Services {
        Service application, account, mission, currency, item;  // each may be absent
    };
    // Set by the native side of the program, if it has such a service. The module copies them when it loads.
    inline static Services offered;

    enum Gender { unknown, male, female };

    void setVerboseLogDisabled() { call(services.application, "setVerboseLogDisabled"); }
    void onStart(std::string_view user_app_key, std::string_view channel_Id) {
        call(services.application, "onStart", user_app_key, channel_Id);
    }
    std::string getDeviceId() { return call(services.application, "getDeviceId").text(); }
    void onKill() { call(services.application, "onKill"); }

    void setAccount(std::string_view account_id) { call(services.account, "setAccount", account_id); }
    void setAccountName(std::string_view name) { call(services.account, "setAccountName", name); }
    void setAccountType(int type) { call(services.account, "setAccountType", type); }
    void setLevel(int level) { call(services.account, "setLevel", level); }
    void setGender(Gender gender) { call(services.account, "setGender", static_cast<int>(gender)); }
    void setAge(int age) { call(services.account, "setAge", age); }
    void setGameServer(std::string_view server) { call(services.account, "setGameServer", server); }

    void onMissionBegin(std::string_view mission) { call(services.mission, "onBegin", mission); }
    void onMissionCompleted(std::string_view mission) { call(services.mission, "onCompleted", mission); }
    void onMissionFailed(std::string_view mission, std::string_view why) {
        call(services.mission, "onFailed", mission, why);
    }

    void onChargeRequest(std::string_view orderid, std::string_view product, double price, int diamond) {
        // The service counts every edition in one currency.
        call(services.currency, "onChargeRequest", orderid, product, price, "CNY", diamond, "SDK");
    }
    void onChargeSuccess(std::string_view orderid) { call(services.currency, "onChargeSuccess", orderid); }
    void onReward(int diamond, std::string_view getway) { call(services.currency, "onReward", diamond, getway); }
    void onPurchase(std::string_view item, int num, int price) { call(services.item, "onPurchase", item, num, price); }
    void onUse(std::string_view item, int num) { call(services.item, "onUse", item, num); }

private:
    template <class... Arguments>
    static engine::Value call(const Service& service, std::string_view operation, const Arguments&... arguments) {
        return service ? service(operation, {engine::Value(arguments)...}) : engine::Value();
    }

    const Services services = offered;
};
inline Shared<TalkDataHelpModule> TalkDataHelp;
