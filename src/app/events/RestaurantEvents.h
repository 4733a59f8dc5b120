#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class CustomerReply;
}  // namespace wire

namespace QvEvent {

inline constexpr Event<> InitFurniture{"Map.InitFurniture"};
inline constexpr Event<> MapCreated{"Map.MapCreated"};  // still without the restaurant
inline constexpr Event<> MapEnterFinish{"Map.MapEnterFinish"};
inline constexpr Event<> RoomMayGrow{"Map.RoomMayGrow"};   // the larger room can be built: no editing would be lost
inline constexpr Event<int> ResLevelUp{"Map.ResLevelUp"};  // the level at which the room has grown

// For the running restaurant, from code that is on a lower floor (see CONTRIBUTING.md) and so can't include its files
inline constexpr Event<> OpenBusiness{"Business.Open"};
inline constexpr Event<bool> CloseBusiness{"Business.Close"};  // true = without telling the server
inline constexpr Event<wire::CustomerReply> CustomerPaid{"Business.CustomerPaid"};
inline constexpr Event<int> PaymentRefused{"Business.PaymentRefused"};  // the guest
inline constexpr Event<> StaffChanged{"Business.StaffChanged"};

// The business report is due. Listeners must read its scores at once: they are reset right after the event.
inline constexpr Event<> addJianBaoLayer{"Business.addJianBaoLayer"};

// Chapters
inline constexpr Event<> UpdateChapterUI{"Chapter.UpdateChapterUI"};
inline constexpr Event<> UpdataChapterIcon{"Chapter.UpdataChapterIcon"};

}  // namespace QvEvent
