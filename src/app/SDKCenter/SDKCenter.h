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
// No function here waits for its result. The phone answers through functions that the module offers to it
// (`onSDKLoginSuccess`, `onSDKPayResult`, `onDownloadCallback` ...), and events tell the game about the answer. Without
// such a service, most functions do nothing. On a desktop, the player logs in as a guest, and purchases are declined.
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
    static PlatformLogin guest();  // the guest whose id this device remembers
    int platform() const;
    void onSDKLogin();
    void onCallGoogleLoginUI() { checkToDo("onCallGoogleLoginUI"); }
    void onCallFaceBookLoginUI() { checkToDo("onCallFaceBookLoginUI"); }
    // Restores an account that was logged in before.
    void SetSDKCenterData(const PlatformLogin& data = {}) { login = data; }
    // Returns to the login, where the player can choose another account.
    void onSDKLoginOut();
    // Forgets the account, before the game restarts.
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
    Purchase payItem;  // the last purchase
    void onSDKPay(const Purchase& purchase);

    // ---- reports of what the player does; those for one edition do nothing in the others ----
    void setEventInfo(const Fields& fields, int type);  // Japan
    void onSDKEvent(const Fields& fields, int type);    // Korea
    void setUserInfo(std::string_view name, std::string_view level, std::optional<int> type = {});
    void reportPage(int page);  // Japan: a screen has opened
    void inHomeScene();

    // ---- leaving ----
    void onSDKExit();  // for the back key, unless it closes a screen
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
    // Starts a download, or returns false if the device has no downloader. QvEvent::DownloadUpdate reports progress and
    // end, and DownloadErr a failure.
    bool downloadOneAsset(const std::string& local_path, const std::string& remote_url);
    struct DownloadInfo {
        std::string name;
        std::uint64_t current = 0, total = 0;  // bytes
        bool isComp = false;
    };
    DownloadInfo downloadInfo;
    std::string downloadeErr;

    // Runs an operation on the phone and returns its result, or nothing if the phone doesn't have the operation. The
    // constructor sets the function that fits the device.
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
