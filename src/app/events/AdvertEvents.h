#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SGetSelfRank;
}

namespace QvEvent {

inline constexpr Event<> updateAdUI{"Advert.updateAdUI"};  // one was bought
// The player's place among the bids, which the board of adverts passes on to the ranking that lies over it.
inline constexpr Event<wire::SGetSelfRank> updateSelfRankAdUI{"Advert.updateSelfRankAdUI"};
inline constexpr Event<> advertLiked{"Advert.advertLiked"};  // one of the player's, which now runs longer

}  // namespace QvEvent
