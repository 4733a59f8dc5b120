#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> getMailReward{"Mail.getMailReward"};

}  // namespace QvEvent
