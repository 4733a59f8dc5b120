#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> ActivityListChange{"Activity.ActivityListChange"};
// An activity's file has been read. The market, the chapter picker and the recruiting chances depend on such files.
inline constexpr Event<> ActivityFileRead{"Activity.ActivityFileRead"};

// The player's progress in an activity. The parameter is its id, or 0 for any activity of the kind. "Get": the progress
// has come from the server. "Update": it has changed. "Give": the player has claimed a reward. `AddPay` counts all that
// he pays, `Consume` all that he spends, and `OnePay` single payments.
inline constexpr Event<int> GetAddPay{"Activity.GetAddPay"};
inline constexpr Event<int> UpdateAddPay{"Activity.UpdateAddPay"};
inline constexpr Event<int> GiveAddPayReward{"Activity.GiveAddPayReward"};
inline constexpr Event<int> GetConsume{"Activity.GetConsume"};
inline constexpr Event<int> UpdateConsume{"Activity.UpdateConsume"};
inline constexpr Event<int> GiveConsumeReward{"Activity.GiveConsumeReward"};
inline constexpr Event<int> GetOnePay{"Activity.GetOnePay"};
inline constexpr Event<int> UpdateOnePay{"Activity.UpdateOnePay"};  // also when a reward is claimed

inline constexpr Event<int> updateActivityRedPoint{"Activity.updateActivityRedPoint"};  // activity type
inline constexpr Event<int> checkOtherActivity{"Activity.checkOtherActivity"};          // activity type
inline constexpr Event<> updateSpecialOffer{"Activity.updateSpecialOffer"};
inline constexpr Event<> updatePayActivity{"Activity.updatePayActivity"};
inline constexpr Event<> updatePublicBeta{"Activity.updatePublicBeta"};

}  // namespace QvEvent
