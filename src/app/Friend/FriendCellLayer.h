#pragma once

#include "app/DataCenter/FriendData.h"
#include "app/ScreenLayer.h"

// A popup with one player's card. Its buttons depend on the tab on which the player was found.
class FriendCellLayer : public ScreenLayer {
public:
    FriendCellLayer(const FriendInfo& who, FriendDataModule::Tab tab);

private:
    void bindFriendsButtons();
    void bindStrangersButtons();
    void showPoint();
    void askToVisit();

    const int player_id;
};
