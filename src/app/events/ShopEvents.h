#pragma once

#include "app/QvEventCenter/QvEvent.h"

enum class StoreAnswer { paid, notPaid, beingConfirmed };  // beingConfirmed: another answer follows

namespace QvEvent {

inline constexpr Event<> shopBuySuccess{"Shop.shopBuySuccess"};
inline constexpr Event<> petShopBuySuccessUpdate{"Shop.petShopBuySuccessUpdate"};
inline constexpr Event<> petSkinBuySuccess{"Shop.petSkinBuySuccess"};
inline constexpr Event<> marketBuySuccess{"Shop.marketBuySuccess"};
inline constexpr Event<> updateGouMaiScrollView{"Shop.updateGouMaiScrollView"};
inline constexpr Event<> updateTipContent{"Shop.updateTipContent"};
inline constexpr Event<int> updatePaySuccess{"Shop.updatePaySuccess"};  // product; 0 = nothing new was bought
inline constexpr Event<StoreAnswer> storeAnswered{"Shop.storeAnswered"};
inline constexpr Event<> updatePayTimes{"Shop.updatePayTimes"};
inline constexpr Event<bool> updatePersentFirstPay{"Shop.updatePersentFirstPay"};  // true = the bonus was claimed

}  // namespace QvEvent
