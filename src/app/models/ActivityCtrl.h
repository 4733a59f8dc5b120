#pragma once

#include "app/models/MessageHandlers.h"

// Activities and their offers.
class ActivityCtrl : public MessageHandlers {
public:
    void init() override;
};
