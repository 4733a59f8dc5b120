#pragma once

#include "app/models/MessageHandlers.h"

// Stories.
class StoryCtrl : public MessageHandlers {
public:
    void init() override;
};
