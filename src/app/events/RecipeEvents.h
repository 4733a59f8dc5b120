#pragma once

#include "app/QvEventCenter/QvEvent.h"

// A slot of a recipe; cellIndex = the card of the recipe book, 0 for the current one.
struct MenuSlot {
    int menuId = 0;
    int grid = 0;
    int cellIndex = 0;
};

namespace QvEvent {

inline constexpr Event<> updateMenuCallBack{"Menu.updateMenuCallBack"};
inline constexpr Event<int> updateMenuLvel{"Menu.updateMenuLvel"};                      // recipe
inline constexpr Event<int> updateMenuDetailLvelGird{"Menu.updateMenuDetailLvelGird"};  // recipe
inline constexpr Event<MenuSlot> updateMenuGirdCallBack{"Menu.updateMenuGirdCallBack"};
inline constexpr Event<MenuSlot> menuGridCallBack{"Menu.menuGridCallBack"};
inline constexpr Event<> produceMenuGridCallBack{"Menu.produceMenuGridCallBack"};
inline constexpr Event<> updateMenuLayerGridUI{"Menu.updateMenuLayerGridUI"};

}  // namespace QvEvent
