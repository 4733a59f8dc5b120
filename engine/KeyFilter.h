#pragma once

#include <SDL_events.h>

#include <optional>

namespace engine {

// SDL tells of a key before an X input method, as uim, has taken it or given it back. A key is ours once X hands it on;
// where X tells nothing of the kind, at once.
class KeyFilter {
public:
    KeyFilter();
    // The key that is ours with this event.
    std::optional<SDL_KeyboardEvent> pass(const SDL_Event& event);

private:
    bool hearsX = false;
    bool handedOn = false;                     // the key that SDL tells of next
    std::optional<SDL_KeyboardEvent> offered;  // to an input method
};

}  // namespace engine
