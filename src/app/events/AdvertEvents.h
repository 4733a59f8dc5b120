#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SGetSelfRank;
}

namespace QvEvent {

inline constexpr Event<> updateAdUI{"Advert.updateAdUI"};  // an advert was bought
// The player's place among the bids. AdLayer passes it on to the ranking that is open in front of it.
inline constexpr Event<wire::SGetSelfRank> updateSelfRankAdUI{"Advert.updateSelfRankAdUI"};
inline constexpr Event<> advertLiked{"Advert.advertLiked"};  // one of the player's own, which now runs longer

}  // namespace QvEvent
