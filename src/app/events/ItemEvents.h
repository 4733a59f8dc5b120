#pragma once

#include "app/QvEventCenter/QvEvent.h"

namespace wire {
class SUseProp;
}

namespace QvEvent {

inline constexpr Event<> updateWareHouse{"Prop.updateWareHouse"};
inline constexpr Event<wire::SUseProp> usePropGetRewardData{
    "Prop.usePropGetRewardData"};  // if nobody listens, the sender shows the rewards itself
inline constexpr Event<int> updatePropExchangeCurrency{"Prop.updatePropExchangeCurrency"};  // item
inline constexpr Event<> saleItem{"Prop.saleItem"};
inline constexpr Event<> useItem{"Prop.useItem"};

}  // namespace QvEvent
