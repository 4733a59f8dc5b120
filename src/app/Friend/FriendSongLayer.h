#pragma once

#include "app/Friend/HostPopup.h"

// Shows a material that the visited friend wishes for. The player can give the friend any material that he has for
// ever.
class FriendSongLayer : public HostPopup {
public:
    FriendSongLayer();
    // Opens the list to choose the gift from.
    void CreateChooseLayer();

private:
    void UpdataSongUI();
    void showWhatItDoes(engine::Node& done) const;
    void give() const;

    int chosen = 0;  // the material that is chosen on the open list
};
