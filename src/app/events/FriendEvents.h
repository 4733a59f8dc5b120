#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> updateFriendLayer{"Friend.updateFriendLayer"};
inline constexpr Event<> removeFriendLayer{"Friend.removeFriendLayer"};
// The parameter is the player who has ended the friendship, or 0.
inline constexpr Event<int> updateFriendCellLayer{"Friend.updateFriendCellLayer"};
inline constexpr Event<> removeFriendCellLayer{"Friend.removeFriendCellLayer"};
inline constexpr Event<> updateFriendSaleLayer{"Friend.updateFriendSaleLayer"};
inline constexpr Event<> checkFriendPoint{"Friend.checkFriendPoint"};
inline constexpr Event<> setUpBtnFriend{"Friend.setUpBtnFriend"};  // the friend list has closed during a visit
inline constexpr Event<> UpdataSongUI{"Friend.UpdataSongUI"};

}  // namespace QvEvent
