#pragma once

#include "app/QvEventCenter/QvEvent.h"

struct PlatformLogin;

namespace QvEvent {

inline constexpr Event<> SDKLoginSuccess{"Login.SDKLoginSuccess"};
inline constexpr Event<> CreatePlayer{"Login.CreatePlayer"};
inline constexpr Event<> LoginSuccess{"Login.success"};
inline constexpr Event<> LoginFailed{"Login.failed"};  // the server did not answer
inline constexpr Event<PlatformLogin> UpdateBinding{"Login.UpdateBinding"};

}  // namespace QvEvent
