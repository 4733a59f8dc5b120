#pragma once

#include "app/models/MessageHandlers.h"

// Mail.
class MailCtrl : public MessageHandlers {
public:
    void init() override;
};
