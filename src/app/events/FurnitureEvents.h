#pragma once

#include <vector>

#include "app/QvEventCenter/QvEvent.h"

struct TilePoint;

namespace QvEvent {

inline constexpr Event<bool> makeWayForEditing{"Map.makeWayForEditing"};  // true = hide the main screen's controls
inline constexpr Event<> editingDropped{"Map.editingDropped"};            // the map is about to be rebuilt
inline constexpr Event<TilePoint> centreMapOn{"Map.centreMapOn"};
inline constexpr Event<> AddPreviewNode{"Map.AddPreviewNode"};
inline constexpr Event<std::vector<int>> showPreViewLayer{"Map.showPreViewLayer"};
inline constexpr Event<> hidePreViewLayer{"Map.hidePreViewLayer"};
inline constexpr Event<> SaveBtnCallfunc{"Map.SaveBtnCallfunc"};
inline constexpr Event<> UpdataDressUpLayer{"Map.UpdataDressUpLayer"};
inline constexpr Event<> OpenDressUpLayerForFurniture{"Map.OpenDressUpLayerForFurniture"};
inline constexpr Event<> OpenFurnitureForDressUpLayer{"Map.OpenFurnitureForDressUpLayer"};
inline constexpr Event<> closeFurnitureLayer{"Map.closeFurnitureLayer"};
inline constexpr Event<> UpdataThemeUIView{"Map.UpdataThemeUIView"};
inline constexpr Event<> updateUpgradeUI{"Map.updateUpgradeUI"};
inline constexpr Event<> saleAdorn{"Map.saleAdorn"};

}  // namespace QvEvent
