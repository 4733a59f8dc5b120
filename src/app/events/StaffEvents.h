#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace QvEvent {

inline constexpr Event<> ClosePetManageLayer{"Pet.ClosePetManageLayer"};
inline constexpr Event<> updatePetManageScrollView{"Pet.updatePetManageScrollView"};
inline constexpr Event<> UpdatZClayerUI{"Pet.UpdatZClayerUI"};
inline constexpr Event<> UpdataTalkScrollView{"Pet.UpdataTalkScrollView"};
inline constexpr Event<> ServantChoose{"Pet.ServantChoose"};

}  // namespace QvEvent
