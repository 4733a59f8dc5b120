#pragma once

#include <functional>

#include "app/Shared.h"
#include "engine/Object.h"

namespace engine {
class Node;
}
class WaitingLayerUI;

// Keeps the player from acting while the game waits for the network. A short wait shows nothing, a longer one a sign,
// and one that drags on offers a way out. The shared module follows the connection to the game server. A screen that
// waits for something else makes a module of its own, which uses the shared overlay while there is one.
class WaitingLayerModule {
public:
    enum Type {
        TYPE_CONNECT_ING = 1,
        TYPE_RELOGIN = 2,            // offers only the way back to the login
        TYPE_RECONNECT_RELOGIN = 3,  // offers the way back to the login, or to try again
        TYPE_SLOW = 4,               // like TYPE_RECONNECT_RELOGIN, when the connection works but a reply is late
    };

    // From now on, shows the overlay whenever the player has to wait for the game server.
    void followConnection();

    void initLayer();
    // The button to reconnect calls `callback`.
    void show(Type type, std::function<void()> callback = {}, bool noDelay = false);
    void hide();
    void RemoveLayer();
    // Whether other popups may open. False only in the Korea edition, while the player has a choice to make here.
    bool getVisible() const;
    void Clean() { layer = {}; }

private:
    WaitingLayerUI* overlay() const;
    WaitingLayerUI* make(Type type, std::function<void()> callback);

    void showOffline(bool shown);

    engine::Weak<WaitingLayerUI> layer;
    engine::Weak<engine::Node> offline;  // the sign that shows while the game goes on without its server
};
inline Shared<WaitingLayerModule> WaitingLayer;
