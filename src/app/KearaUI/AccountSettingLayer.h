#pragma once

#include <functional>
#include <optional>

#include "app/DataCenter/PlatformLogin.h"
#include "app/ScreenLayer.h"

// Binds a guest's restaurant to a Google or a Facebook account.
class AccountSettingLayer : public ScreenLayer {
public:
    // `bound` is called with the store's login once the server has accepted it.
    AccountSettingLayer(std::function<void(const PlatformLogin&)> bound, std::function<void()> help);

private:
    void updateBinding(const PlatformLogin& login);
    void SendCGuestBindMessage();

    const PlatformLogin guest;
    std::optional<PlatformLogin> pending;
};
