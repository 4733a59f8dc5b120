#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> ActivityListChange{"Activity.ActivityListChange"};
// A file is at hand by which the market or the chapter picker goes.
inline constexpr Event<> ActivityFileRead{"Activity.ActivityFileRead"};

// How far the player is in the activity with this id, or with 0 in any of its kind: all of it has come, it has changed,
// or he has claimed a reward. `AddPay` counts what he pays, `Consume` what he spends, `OnePay` single payments.
inline constexpr Event<int> GetAddPay{"Activity.GetAddPay"};
inline constexpr Event<int> UpdateAddPay{"Activity.UpdateAddPay"};
inline constexpr Event<int> GiveAddPayReward{"Activity.GiveAddPayReward"};
inline constexpr Event<int> GetConsume{"Activity.GetConsume"};
inline constexpr Event<int> UpdateConsume{"Activity.UpdateConsume"};
inline constexpr Event<int> GiveConsumeReward{"Activity.GiveConsumeReward"};
inline constexpr Event<int> GetOnePay{"Activity.GetOnePay"};
inline constexpr Event<int> UpdateOnePay{"Activity.UpdateOnePay"};  // also by a claim

inline constexpr Event<int> updateActivityRedPoint{"Activity.updateActivityRedPoint"};  // activity type
inline constexpr Event<int> checkOtherActivity{"Activity.checkOtherActivity"};          // activity type
inline constexpr Event<> updateSpecialOffer{"Activity.updateSpecialOffer"};
inline constexpr Event<> updatePayActivity{"Activity.updatePayActivity"};
inline constexpr Event<> updatePublicBeta{"Activity.updatePublicBeta"};

}  // namespace QvEvent
