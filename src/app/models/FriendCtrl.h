#pragma once

#include "app/models/MessageHandlers.h"

// Friends and visits.
class FriendCtrl : public MessageHandlers {
public:
    void init() override;
};
