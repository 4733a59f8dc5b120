#pragma once

#include <functional>
#include <string>

#include "app/Shared.h"
#include "engine/Object.h"
#include "engine/files/Value.h"

class ScreenLayer;

// Asks web services for something that the player has to wait for. Touches do nothing meanwhile.
class WaitingHttpLayerModule {
public:
    // `callfunc` gets the answer, read as JSON: absent where it is none. Any status but 200 ends in `error_callfunc`.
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
