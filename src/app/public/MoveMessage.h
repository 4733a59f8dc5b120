#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/Shared.h"

// Short messages that fly through the picture and ask for nothing.
class MoveMessageModule {
public:
    void show(std::string_view msg) { present(std::string(msg)); }

    // Puts the message on the screen.
    std::function<void(const std::string& msg)> present = notThereYet;

private:
    static void notThereYet(const std::string& msg);
};
inline Shared<MoveMessageModule> MoveMessage;
