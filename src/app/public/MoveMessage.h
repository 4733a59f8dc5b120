#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/NotThereYet.h"
#include "app/Shared.h"

// Short messages that fly through the picture and ask for nothing.
class MoveMessageModule {
public:
    void show(std::string_view msg) { present(std::string(msg)); }

    // Puts the message on the screen.
    std::function<void(const std::string& msg)> present = [](const auto& msg) {
        notThereYet("a toast with \"" + msg + '"');
    };
};
inline Shared<MoveMessageModule> MoveMessage;
