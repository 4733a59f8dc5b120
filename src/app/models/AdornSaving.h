#pragma once

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// Saves on the server how the player has arranged the restaurant, in one request or two.
//
// CShopping pays for the cart, if there is anything in it. It also says where the player's own pieces go: what is
// bought may need their room, so the server does both or neither. SNewAdorn brings the new pieces with their ids.
//
// CSetAdorns names the places of the player's own pieces, if any have changed. After a purchase it repeats them, since
// only its reply has them as the server keeps them now.
//
// All this goes on even if the screens close meanwhile.
class AdornSavingModule {
public:
    AdornSavingModule();

    bool isUnderWay() const { return stage != Stage::none; }
    bool isBuying() const { return stage == Stage::buying; }
    void send(const CTAdornDataModule::Changes& changes);

    // After a refusal the changes stay as they are, and can be saved again.
    void purchaseAnswered(bool granted);
    void placementAnswered(bool granted);

private:
    void place();
    void end(bool saved);

    enum class Stage { none, buying, placing } stage = Stage::none;
    wire::CSetAdorns Seed_Msg_Data;  // the places of the player's own pieces
    bool mapIsBehind = false;        // the map was rebuilt without the changes that are being saved
    Listening events;
};
inline Shared<AdornSavingModule> AdornSaving;
