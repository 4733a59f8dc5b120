#pragma once

#include "app/models/MessageHandlers.h"

// The league of the day.
class LeagueCtrl : public MessageHandlers {
public:
    void init() override;
};
