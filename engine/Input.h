#pragma once

#include <SDL_events.h>
#include <SDL_timer.h>

#include <optional>
#include <vector>

namespace engine {

// Collects the window's events for each frame. Input methods get every key first. The text that they compose comes in
// the order in which it was typed, before later keys and taps.
class Input {
public:
    Input();
    const std::vector<SDL_Event>& read();
    // Whether SDL fetches text from input methods only while text input is on. If so, text input must stay on when a
    // field closes while an input method is still composing. Otherwise that input method would miss the next field's
    // first letter.
    bool fetchesLate() const;

private:
    void hear(const SDL_Event& event);
    void order();

    std::vector<SDL_Event> frame;
    Uint64 lastRead = SDL_GetTicks64();
    bool onSdl3 = false;
    bool hearsX = false;
    bool handedOn = false;             // X has handed on the key that SDL reports next
    std::optional<SDL_Event> offered;  // a key that SDL has reported, but that an X input method may take
    bool composing = false;            // an input method has begun a text and not written it yet
};

}  // namespace engine
