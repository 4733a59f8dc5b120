#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SGetSelfRank;
}

namespace QvEvent {

inline constexpr Event<> updateAdUI{"Advert.updateAdUI"};
inline constexpr Event<wire::SGetSelfRank> updateSelfRankAdUI{"Advert.updateSelfRankAdUI"};

}  // namespace QvEvent
