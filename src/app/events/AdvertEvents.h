#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> updateAdUI{"Advert.updateAdUI"};    // one was bought
inline constexpr Event<> advertLiked{"Advert.advertLiked"};  // one of the player's, which now runs longer

}  // namespace QvEvent
