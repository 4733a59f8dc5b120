#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> ActivityListChange{"Activity.ActivityListChange"};
// A file is at hand by which the market or the chapter picker goes.
inline constexpr Event<> ActivityFileRead{"Activity.ActivityFileRead"};
// The total or the tiers of the activity with this id have changed; with 0, of any.
inline constexpr Event<int> ActivityProgress{"Activity.ActivityProgress"};
inline constexpr Event<int> updateActivityRedPoint{"Activity.updateActivityRedPoint"};  // activity type
inline constexpr Event<int> checkOtherActivity{"Activity.checkOtherActivity"};          // activity type
inline constexpr Event<> updateSpecialOffer{"Activity.updateSpecialOffer"};
inline constexpr Event<> updatePayActivity{"Activity.updatePayActivity"};
inline constexpr Event<> updatePublicBeta{"Activity.updatePublicBeta"};

}  // namespace QvEvent
