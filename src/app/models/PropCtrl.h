#pragma once

#include "app/models/MessageHandlers.h"

// Counts of items and currencies, and what came out of used ones.
class PropCtrl : public MessageHandlers {
public:
    void init() override;
};
