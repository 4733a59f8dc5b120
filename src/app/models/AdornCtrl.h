#pragma once

#include "app/models/MessageHandlers.h"

// Stored decorations, and what is bought, sold and raised.
class AdornCtrl : public MessageHandlers {
public:
    void init() override;
};
