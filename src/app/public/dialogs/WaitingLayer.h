#pragma once

#include <functional>

#include "app/Shared.h"
#include "engine/Object.h"

namespace engine {
class Node;
}
class WaitingLayerUI;

// Keeps the player from acting while the game waits for the network. A short wait shows nothing, a longer one a sign,
// and one that drags on offers a way out. The shared one follows the connection to the game server; a screen that waits
// for something else makes its own, and uses the shared overlay while there is one.
class WaitingLayerModule {
public:
    enum Type {
        TYPE_CONNECT_ING = 1,
        TYPE_RELOGIN = 2,            // back to the login: nothing but that ends it
        TYPE_RECONNECT_RELOGIN = 3,  // or try again
        TYPE_SLOW = 4,               // the same, while the connection stands and only the answer is late
    };

    // Shows what the game connection waits for, from now on.
    void followConnection();

    void initLayer();
    // `callback` is what the button to reconnect does.
    void show(Type type, std::function<void()> callback = {}, bool noDelay = false);
    void hide();
    void RemoveLayer();
    // False while the player of the Korea edition has a choice to make here: other popups stay away.
    bool getVisible() const;
    void Clean() { layer = {}; }

private:
    WaitingLayerUI* overlay() const;
    WaitingLayerUI* make(Type type, std::function<void()> callback);

    void showOffline(bool shown);

    engine::Weak<WaitingLayerUI> layer;
    engine::Weak<engine::Node> offline;  // the sign over a game that goes on without its server
};
inline Shared<WaitingLayerModule> WaitingLayer;
