#pragma once

#include <SDL_events.h>
#include <SDL_timer.h>

#include <optional>
#include <vector>

namespace engine {

// What the window hears in a frame. An input method has the first word on each key; what it composes stands in the
// order in which it was typed.
class Input {
public:
    Input();
    const std::vector<SDL_Event>& read();
    // Whether text is fetched only while typing is on. An input method that was cut off and still has some would miss
    // the next field's first letter.
    bool fetchesLate() const;

private:
    void hear(const SDL_Event& event);
    void order();

    std::vector<SDL_Event> frame;
    Uint64 lastRead = SDL_GetTicks64();
    bool onSdl3 = false;
    bool hearsX = false;
    bool handedOn = false;             // the key that SDL tells of next
    std::optional<SDL_Event> offered;  // the key that an input method of X may give back
    bool composing = false;            // an input method has something that it is yet to write
};

}  // namespace engine
