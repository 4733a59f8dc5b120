#pragma once

#include "app/models/MessageHandlers.h"

// Adverts.
class AdCtrl : public MessageHandlers {
public:
    void init() override;
};
