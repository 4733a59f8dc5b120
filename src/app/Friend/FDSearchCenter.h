#pragma once

#include "app/CTXunLu/Street.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"

// The street in front of a friend's restaurant. It is only for show: its guests are made up here, and the server knows
// nothing of them. The street opens once the map of a visit is built, and closes before the next map is built.
class FDSearchCenterModule : public Street {
public:
    FDSearchCenterModule();

    void OpenSearchPath();
    void CloseSearchPath();

private:
    void createGukeToMap();
    std::vector<wire::CustomerRecord> createGukeTeam();

    double stepTime() const override;
    GuestBubble admit(Customer& guest) override;
    void enter(Customer& guest) override;

    int last_id = 0;
    Listening events;
};
inline Shared<FDSearchCenterModule> FDSearchCenter;
