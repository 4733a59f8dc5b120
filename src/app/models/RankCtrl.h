#pragma once

#include "app/models/MessageHandlers.h"

// Boards and grades.
class RankCtrl : public MessageHandlers {
public:
    void init() override;
};
