#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SGetRankList;
class SGetSelfRank;
}  // namespace wire

namespace QvEvent {

inline constexpr Event<> updateThemeLeagueSubmit{"League.updateThemeLeagueSubmit"};
inline constexpr Event<> updateThemeLeague{"League.updateThemeLeague"};  // a new day's theme, or another rank in it
inline constexpr Event<wire::SGetRankList> GetRankList{"League.GetRankList"};
inline constexpr Event<wire::SGetSelfRank> GetSelfRank{"League.GetSelfRank"};
inline constexpr Event<int> GetSelfDan{"League.GetSelfDan"};        // the player's grade
inline constexpr Event<int> UpdateSelfDan{"League.UpdateSelfDan"};  // the player's grade

}  // namespace QvEvent
