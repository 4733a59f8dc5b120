#pragma once

#include "app/models/MessageHandlers.h"

// Owned head icons, and the one that the player wears.
class HeadCtrl : public MessageHandlers {
public:
    void init() override;
};
