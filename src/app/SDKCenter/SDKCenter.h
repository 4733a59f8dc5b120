#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "app/SDKCenter/PlatformLogin.h"
#include "app/Shared.h"

// The one way to the services of the phone's platform: accounts, payment, reports.
// So far there are the reports and the way back to the login; on a desktop no service takes them.
class SDKCenterModule {
public:
    // Kinds of accounts, and channels of a build.
    enum platform_enum { korea_google = 89, korea_facebook = 92, japan_edition = 600 };

    using Fields = std::map<std::string, std::string, std::less<>>;

    PlatformLogin login;
    int platform() const;

    // Asks the platform for the player's account; SDKLoginSuccess follows. A desktop has none to offer: whoever plays
    // there is the guest that this device remembers.
    void onSDKLogin();
    // The phone's number for adverts; a desktop has none.
    std::string getIDFA() const { return ""; }

    // What the player does, for the services of one edition each: nothing happens in the others.
    void setEventInfo(Fields fields, int type);  // Japan
    void onSDKEvent(Fields fields, int type);    // Korea
    void setUserInfo(std::string_view name, std::string_view level, int type);

    // The exit step of the back key, and what the platform is told when the game closes.
    void onSDKExit();
    void onCloseGame() {}
    // Forgets the account, before the game starts over.
    void dataReset() { login = {}; }

    // Back to the login, with another account if the player likes.
    void onSDKLoginOut();

    // The native side, where there is one: takes an operation by its name.
    std::function<void(std::string_view operation, const Fields& fields)> bridge;

private:
    void report(std::string_view operation, Fields fields, int type) const;
};
inline Shared<SDKCenterModule> SDKCenter;
