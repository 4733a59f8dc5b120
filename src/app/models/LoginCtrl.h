#pragma once

#include "app/models/MessageHandlers.h"

namespace wire {
class PlayerInfo;
class SKickOff;
class SLogin;
}  // namespace wire

// The way into the game, and out of it when the server says so.
class LoginCtrl : public MessageHandlers {
public:
    void init() override;

private:
    void onLogin(const wire::SLogin& msg);
    void enter(const wire::SLogin& msg);
    void createPlayer(const wire::SLogin& msg);
    void report(const wire::PlayerInfo& player);
    void onKickOff(const wire::SKickOff& msg);
    void onLoginFailed();

    bool new_player = false;  // being created
};
