#pragma once

#include "app/models/MessageHandlers.h"

// Pets and the staff slots.
class PetCtrl : public MessageHandlers {
public:
    void init() override;
};
