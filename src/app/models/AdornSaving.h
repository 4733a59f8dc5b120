#pragma once

#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// An editing on its way to the server, in one request or two.
//
// CShopping pays for the cart, if there is anything in it. It also says where the player's own pieces go: what is
// bought may need their room, so the server does both or neither. SNewAdorn brings the new pieces with their ids.
//
// CSetAdorns names the places of the own pieces, if any have changed; after a purchase it does so again, since only its
// answer has them as the server keeps them now.
//
// All this goes on whatever becomes of the screens.
class AdornSavingModule {
public:
    AdornSavingModule();

    bool isUnderWay() const { return stage != Stage::none; }
    bool isBuying() const { return stage == Stage::buying; }
    void send(const CTAdornDataModule::Changes& changes);

    // After a refusal the editing stays as it is, and can be saved again.
    void purchaseAnswered(bool granted);
    void placementAnswered(bool granted);

private:
    void place();
    void end(bool saved);

    enum class Stage { none, buying, placing } stage = Stage::none;
    wire::CSetAdorns Seed_Msg_Data;  // the places of the own pieces
    bool mapIsBehind = false;        // it was built again from records that did not yet hold what is on its way
    Listening events;
};
inline Shared<AdornSavingModule> AdornSaving;
