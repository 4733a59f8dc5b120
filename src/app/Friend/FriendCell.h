#pragma once

#include "app/DataCenter/FriendData.h"

class LayoutMap;

// A player's card in the row of the friend screen. The control in its corner depends on the tab.
namespace FriendCell {

inline constexpr const char* layout = "FriendUI/Node_item";
void init(const LayoutMap& cell, const FriendInfo& who, FriendDataModule::Tab tab, int position);

}  // namespace FriendCell
