#pragma once

#include "app/DataCenter/FriendData.h"
#include "app/ScreenLayer.h"

// One player's card, with the buttons of the list that he was found on.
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
