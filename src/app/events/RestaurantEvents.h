#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class CustomerReply;
}  // namespace wire

namespace QvEvent {

inline constexpr Event<> InitFurniture{"Map.InitFurniture"};
inline constexpr Event<> MapCreated{"Map.MapCreated"};  // empty so far
inline constexpr Event<> MapEnterFinish{"Map.MapEnterFinish"};
inline constexpr Event<> RoomMayGrow{"Map.RoomMayGrow"};   // it has grown, and no editing stands against it
inline constexpr Event<int> ResLevelUp{"Map.ResLevelUp"};  // the level at which the room has grown

// For those who stand below the running restaurant
inline constexpr Event<> OpenBusiness{"Business.Open"};
inline constexpr Event<bool> CloseBusiness{"Business.Close"};  // true = without telling the server
inline constexpr Event<wire::CustomerReply> CustomerPaid{"Business.CustomerPaid"};
inline constexpr Event<int> PaymentRefused{"Business.PaymentRefused"};  // the guest
inline constexpr Event<> StaffChanged{"Business.StaffChanged"};

// The business report is due: its scores hold for as long as the event is being dispatched.
inline constexpr Event<> addJianBaoLayer{"Business.addJianBaoLayer"};

// Chapters
inline constexpr Event<> UpdateChapterUI{"Chapter.UpdateChapterUI"};
inline constexpr Event<> UpdataChapterIcon{"Chapter.UpdataChapterIcon"};

}  // namespace QvEvent
