#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SGetAddPay;
class SGetConsume;
class SGiveAddPayReward;
class SUpdateAddPay;
class SUpdateConsume;
class SUpdateOnePay;
}  // namespace wire

namespace QvEvent {

inline constexpr Event<> ActivityListChange{"Activity.ActivityListChange"};
inline constexpr Event<int> updateActivityRedPoint{"Activity.updateActivityRedPoint"};  // activity type
inline constexpr Event<int> checkOtherActivity{"Activity.checkOtherActivity"};          // activity type
inline constexpr Event<> updateSpecialOffer{"Activity.updateSpecialOffer"};
inline constexpr Event<> updatePayActivity{"Activity.updatePayActivity"};
inline constexpr Event<> updatePublicBeta{"Activity.updatePublicBeta"};
inline constexpr Event<wire::SGetConsume> GetConsume{"Activity.GetConsume"};
inline constexpr Event<> GiveConsumeReward{"Activity.GiveConsumeReward"};
inline constexpr Event<wire::SUpdateConsume> UpdateConsume{"Activity.UpdateConsume"};
inline constexpr Event<wire::SGetAddPay> GetAddPay{"Activity.GetAddPay"};
inline constexpr Event<wire::SGiveAddPayReward> GiveAddPayReward{"Activity.GiveAddPayReward"};
inline constexpr Event<wire::SUpdateAddPay> UpdateAddPay{"Activity.UpdateAddPay"};
inline constexpr Event<> GetOnePay{"Activity.GetOnePay"};
inline constexpr Event<wire::SUpdateOnePay> UpdateOnePay{"Activity.UpdateOnePay"};

}  // namespace QvEvent
