#pragma once

#include "app/Friend/HostPopup.h"

// Shows a material that the visited friend wishes for, and gives him any that the player has for ever.
class FriendSongLayer : public HostPopup {
public:
    FriendSongLayer();
    // The list to choose the gift from.
    void CreateChooseLayer();

private:
    void UpdataSongUI();
    void showWhatItDoes(engine::Node& done) const;
    void give() const;

    int chosen = 0;  // on the open list
};
