#pragma once

#include <functional>
#include <optional>

#include "app/DataCenter/PlatformLogin.h"
#include "app/ScreenLayer.h"

// Ties a guest's restaurant to a Google or a Facebook account.
class AccountSettingLayer : public ScreenLayer {
public:
    // `bound` hears of the login that the server has accepted.
    AccountSettingLayer(std::function<void(const PlatformLogin&)> bound, std::function<void()> help);

private:
    void updateBinding(const PlatformLogin& login);
    void SendCGuestBindMessage();

    const PlatformLogin guest;
    std::optional<PlatformLogin> pending;
};
