#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> updateFriendLayer{"Friend.updateFriendLayer"};
inline constexpr Event<> removeFriendLayer{"Friend.removeFriendLayer"};
inline constexpr Event<bool> updateFriendCellLayer{"Friend.updateFriendCellLayer"};  // true = close instead of refresh
inline constexpr Event<> removeFriendCellLayer{"Friend.removeFriendCellLayer"};
inline constexpr Event<> updateFriendSaleLayer{"Friend.updateFriendSaleLayer"};
inline constexpr Event<> checkFriendPoint{"Friend.checkFriendPoint"};
inline constexpr Event<> setUpBtnFriend{"Friend.setUpBtnFriend"};  // the list has gone: a visit shows its button again
inline constexpr Event<> UpdataSongUI{"Friend.UpdataSongUI"};

}  // namespace QvEvent
