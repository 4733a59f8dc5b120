#pragma once

#include "app/models/MessageHandlers.h"

// Sign-in and gift packs.
class PersentCtrl : public MessageHandlers {
public:
    void init() override;
};
