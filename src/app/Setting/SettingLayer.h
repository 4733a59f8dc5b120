#pragma once

#include <string_view>

#include "app/KearaUI/PushService.h"
#include "app/ScreenLayer.h"

enum ACCOUNT_BIND_TYPE : int;
struct PlatformLogin;

// How loud the game is, and what it may tell the player. In the Korea edition also the account and where to get help
// with it. Every change counts at once.
class SettingLayer : public ScreenLayer {
public:
    SettingLayer();

    // Explains the main screen, in place of this one.
    void onEventHelp();
    // The account has been bound, and the server knows it.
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
