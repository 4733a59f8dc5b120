#pragma once

#include "app/net/NetEngine.h"
#include "engine/scene/Node.h"

// Hears the server's answers to a screen's own requests, while the screen stands in the running scene.
template <class Reply, class Handler>
void hearReply(engine::Node& screen, Handler handler) {
    screen.whenEntered([&screen, handler] { NetEngine->registerCallback<Reply>(handler, &screen); });
    screen.whenLeft([&screen] {
        if (NetEngine) NetEngine->unregisterCallbacks(&screen);
    });
}
