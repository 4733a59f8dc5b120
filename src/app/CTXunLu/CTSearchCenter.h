#pragma once

#include "app/Shared.h"

// The running restaurant: its guests and staff. So far it can only be closed.
class CTSearchCenterModule {
public:
    // `quietly` = without telling the server, when the connection is ending.
    void CloseSearchPath(bool quietly = false);
};
inline Shared<CTSearchCenterModule> CTSearchCenter;
