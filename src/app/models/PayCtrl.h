#pragma once

#include "app/models/MessageHandlers.h"

// Purchases.
class PayCtrl : public MessageHandlers {
public:
    void init() override;
};
