#pragma once

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/models/MessageHandlers.h"

// Purchases.
class PayCtrl : public MessageHandlers {
public:
    void init() override;

private:
    Listening events;
};
