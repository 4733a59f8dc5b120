#pragma once

#include <functional>
#include <string>

#include "app/Shared.h"
#include "engine/Object.h"
#include "engine/files/Value.h"

class ScreenLayer;

// Sends requests to web services whose answers the player has to wait for. Meanwhile a tap only brings a notice that
// the game is reconnecting.
class WaitingHttpLayerModule {
public:
    // `callfunc` gets the answer parsed as JSON, or an absent value if it isn't valid JSON. For any status but 200,
    // `error_callfunc` is called instead.
    void SendHttpRequest(const std::string& url, std::function<void(const engine::Value& answer)> callfunc,
                         std::function<void()> error_callfunc = {});
    void Clean();

private:
    void block();
    void ended();

    int WaitCount = 0;
    engine::Weak<ScreenLayer> DisTouchLayer;
};
inline Shared<WaitingHttpLayerModule> WaitingHttpLayer;
