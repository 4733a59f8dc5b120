#pragma once

#include <vector>

#include "app/DataCenter/CTAdornData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// An editing on its way to the server: first the cart is paid for, then the player's own pieces get their places. It
// goes on whatever becomes of the screens.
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
    std::vector<AdornRecord> Seed_Msg_Data;  // the places that wait for the payment
    bool mapIsBehind = false;                // it was built again from records that did not yet hold what is on its way
    Listening events;
};
inline Shared<AdornSavingModule> AdornSaving;
