#pragma once

#include "app/Shared.h"

// Tells the player why the server refused a request.
class ErrMessageModule {
public:
    void show(int ret);
};
inline Shared<ErrMessageModule> ErrMessage;
