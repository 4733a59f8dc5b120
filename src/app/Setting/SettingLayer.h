#pragma once

#include <string_view>

#include "app/KearaUI/PushService.h"
#include "app/ScreenLayer.h"

enum ACCOUNT_BIND_TYPE : int;
struct PlatformLogin;

// The settings: volumes, push messages, and the marks on furniture that can be upgraded. In the Korea edition also the
// account, and where to get help. Every change takes effect at once.
class SettingLayer : public ScreenLayer {
public:
    SettingLayer();

    // Closes the settings, and explains the main screen.
    void onEventHelp();
    // Shows the account that the server has just bound.
    void updateBinding(const PlatformLogin& login);

private:
    void addVolumes();
    void addSwitches();
    void showSwitch(std::string_view caption, bool on);
    void turnPushes(bool on);
    void setPushes(bool on);

    void initKoreaUI();
    void getKoreaPushState();
    void koreaSetUIState(ACCOUNT_BIND_TYPE kind);
    ACCOUNT_BIND_TYPE getAccountType();
    void changeAccount();
    void koreaLogoutEvent();

    PushService pushes;
};
