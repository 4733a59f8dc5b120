#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Shared.h"
#include "engine/Object.h"

namespace engine {
class Node;
}

// Short messages that fly across the screen and need no answer.
class MoveMessageModule {
public:
    MoveMessageModule() {
        events.on(QvEvent::ShowMessage, [this](std::string_view msg) { show(msg); });
    }

    void show(std::string_view msg) { present(std::string(msg)); }
    // Removes all messages that are still flying.
    void clean();

    // Puts the message on the screen. Tests replace this function.
    std::function<void(const std::string& msg)> present = [this](const std::string& msg) { fly(msg); };

private:
    void fly(const std::string& msg);

    std::vector<engine::Weak<engine::Node>> flying;
    Listening events;
};
inline Shared<MoveMessageModule> MoveMessage;
