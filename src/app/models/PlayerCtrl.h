#pragma once

#include "app/models/MessageHandlers.h"

// The player's level, and sessions that were taken up again.
class PlayerCtrl : public MessageHandlers {
public:
    void init() override;
};
