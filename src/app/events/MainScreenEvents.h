#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class ADData;
}

namespace QvEvent {

inline constexpr Event<int> UpdateMianSceneRedPoint{"Home.UpdateMianSceneRedPoint"};  // Home_RedPoint_Type
inline constexpr Event<> UpdataHomeButtonState{"Home.UpdataHomeButtonState"};
inline constexpr Event<int> updateHomeMainMission{"Home.updateHomeMainMission"};  // mission class
inline constexpr Event<> updateHomeFriendRedPoint{"Home.updateHomeFriendRedPoint"};
inline constexpr Event<int> UpdateHomeSelfDan{"Home.UpdateHomeSelfDan"};  // the player's grade
inline constexpr Event<> CheckGuideOnHome{"Home.CheckGuideOnHome"};
inline constexpr Event<bool> setMainMissionVisible{"Home.setMainMissionVisible"};  // true = show it
inline constexpr Event<bool> setFriendHomeView{"Home.setFriendHomeView"};          // true = visiting
inline constexpr Event<wire::ADData> UpdateMainAd{"Home.UpdateMainAd"};            // the bought advert, or an empty one
inline constexpr Event<> updateButtonTalk{"Home.updateButtonTalk"};
inline constexpr Event<> addGukeVipLayer{"Home.addGukeVipLayer"};
inline constexpr Event<int> UpdateHelperShow{"Home.UpdateHelperShow"};  // help id

}  // namespace QvEvent
