#pragma once

#include "app/CTXunLu/Street.h"
#include "app/DataCenter/GuestData.h"
#include "app/Shared.h"

// The player's own restaurant while it is open, and the street in front. Parties announced by the server walk up,
// decide at the door, and are reported back to the server once they have left. CTSearchPath runs the inside.
class CTSearchCenterModule : public Street {
public:
    CTSearchCenterModule();

    // Opens the restaurant, or restarts it if it is open already.
    void OpenSearchPath();
    // Closes the restaurant. With `exit`, the server isn't told: either the connection is ending, or the server has
    // refused to let the restaurant open.
    void CloseSearchPath(bool exit = false);

private:
    void collectBills();
    void reportAllGone();
    void tick();
    void createGukeToMap();

    double stepTime() const override;
    GuestBubble admit(Customer& guest) override;
    void enter(Customer& guest) override;
    void teamIsGone(const GuestTeam& team) override;
    void turnBack(Customer& guest);

    double sinceStaffTalked = 0, sinceReport = 0;
    bool canServe = true;  // at the last tick
};
inline Shared<CTSearchCenterModule> CTSearchCenter;
