#pragma once

#include "app/models/MessageHandlers.h"

// Chat lines and bans.
class ChatCtrl : public MessageHandlers {
public:
    void init() override;
};
