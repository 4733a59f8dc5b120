#pragma once

#include "app/CTXunLu/Street.h"
#include "app/DataCenter/GuestData.h"
#include "app/Shared.h"

// The player's own restaurant in business, and the street before it: the parties that the server announces come along,
// decide at the door, and are reported to it when they have gone. The inside is CTSearchPath.
class CTSearchCenterModule : public Street {
public:
    CTSearchCenterModule();

    // Anew, if it is open already.
    void OpenSearchPath();
    // `exit` = without telling the server, when the connection is ending or the server has refused to open.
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
    bool canServe = true;  // at the last look
};
inline Shared<CTSearchCenterModule> CTSearchCenter;
