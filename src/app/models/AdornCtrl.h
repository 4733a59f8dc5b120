#pragma once

#include "app/models/MessageHandlers.h"

// Decorations: stored, bought, placed, sold and raised. The other shops answer here, too, since all use one message.
class AdornCtrl : public MessageHandlers {
public:
    void init() override;
};
