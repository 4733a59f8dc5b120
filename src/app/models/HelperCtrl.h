#pragma once

#include "app/models/MessageHandlers.h"

// The one reward of each help screen.
class HelperCtrl : public MessageHandlers {
public:
    void init() override;
};
