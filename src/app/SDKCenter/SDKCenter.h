#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "app/DataCenter/PlatformLogin.h"
#include "app/Shared.h"
#include "engine/files/Value.h"

// The one way to the services of the phone's platform: accounts, payment, reports, sharing, downloads.
//
// Nothing here waits. The phone answers through functions that the module offers to it (`onSDKLoginSuccess`,
// `onSDKPayResult`, `onDownloadCallback` ...), and the game hears of it by events. Where the device has no such
// service, nothing happens; a desktop logs in as a guest.
class SDKCenterModule {
public:
    SDKCenterModule();
    ~SDKCenterModule();
    SDKCenterModule(const SDKCenterModule&) = delete;

    using platform_enum = PlatformLogin::platform_enum;
    using enum PlatformLogin::platform_enum;
    using Fields = std::map<std::string, std::string, std::less<>>;
    using Value = engine::Value;

    // ---- the account ----
    PlatformLogin login;
    static PlatformLogin guest();  // whom this device remembers
    int platform() const;
    void onSDKLogin();
    void onCallGoogleLoginUI() { checkToDo("onCallGoogleLoginUI"); }
    void onCallFaceBookLoginUI() { checkToDo("onCallFaceBookLoginUI"); }
    // Back to an account that was logged in before.
    void SetSDKCenterData(const PlatformLogin& data = {}) { login = data; }
    // Back to the login, with another account if the player likes.
    void onSDKLoginOut();
    // Forgets the account, before the game starts over.
    void dataReset();
    void bindingAccount();
    void inviteFriends();
    void openUserCenter() { checkToDo("openUserCenter"); }
    void onSDKFuncExt() { checkToDo("onSDKFuncExt"); }

    // ---- payment: the game server hands out the goods, never the client ----
    struct Purchase {
        int serverId = 0;
        std::string user_id, roleName;
        int roleLv = 0, productId = 0;
        std::string productName, productDesc;
        double money = 0;
        std::string orderID;
        double foreign_money = 0;
    };
    Purchase payItem;  // the last one
    void onSDKPay(const Purchase& purchase);

    // ---- what the player does, for the services of one edition each: nothing happens in the others ----
    void setEventInfo(const Fields& fields, int type);  // Japan
    void onSDKEvent(const Fields& fields, int type);    // Korea
    void setUserInfo(std::string_view name, std::string_view level, std::optional<int> type = {});
    void reportPage(int page);  // Japan: a screen has come up
    void inHomeScene();

    // ---- leaving ----
    void onSDKExit();  // the first press of the back key
    void onCloseGame() { checkToDo("onCloseGame"); }

    // ---- the device ----
    std::string getIDFA() const { return textOf("getIDFA"); }
    std::string getDeviceId() const;
    std::string getIMEI() const { return textOf("getIMEI"); }
    void setPushState(std::string_view type, bool isPush);
    void onOpenReportUrl(const std::string& url);
    void updateClient() { checkToDo("updateClient"); }  // leads to the store
    void onSdkShare() { checkToDo("onSdkShare"); }
    // `type`: "img" for the address of a picture, "web" for a page.
    void shareToWeChat(const std::string& title, const std::string& desc, const std::string& type,
                       const std::string& url);

    // ---- the phone's downloader ----
    // False when the device has none. Else QvEvent::DownloadUpdate tells of progress and end, DownloadErr of a failure.
    bool downloadOneAsset(const std::string& local_path, const std::string& remote_url);
    struct DownloadInfo {
        std::string name;
        std::uint64_t current = 0, total = 0;  // bytes
        bool isComp = false;
    };
    DownloadInfo downloadInfo;
    std::string downloadeErr;

    // The phone's side: takes an operation by its name and answers what came of it; nothing for an operation that it
    // does not have. Chosen by the device.
    std::function<std::optional<Value>(std::string_view operation, const Value& record)> bridge;

private:
    std::optional<Value> checkToDo(std::string_view operation, const Value& record = {}) const;
    std::string textOf(std::string_view operation) const;
    std::optional<Value> parseResult(const Value& result) const;
    void offerCallbacks();
    void onSDKLoginSuccess(const Value& result);
    void onSDKPayResult(const Value& result);
    void onDownloadCallback(const Value& result);
    void onDownloadErr(const std::string& error);
};
inline Shared<SDKCenterModule> SDKCenter;
