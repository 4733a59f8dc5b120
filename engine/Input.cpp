#include "engine/Input.h"

#include <SDL.h>
#include <SDL_syswm.h>  // brings X's macros along: they stay in this file

#include <algorithm>
#include <string_view>
#include <utility>

namespace engine {

namespace {

constexpr Uint64 longestShare = 20;  // of a frame, in ms

enum class FromX { nothing, anything, key };

FromX heard([[maybe_unused]] const SDL_Event& event) {
#ifdef SDL_VIDEO_DRIVER_X11
    if (event.type == SDL_SYSWMEVENT && event.syswm.msg->subsystem == SDL_SYSWM_X11) {
        // What an input method has written comes as a press, too: of no key.
        const XEvent& x = event.syswm.msg->msg.x11.event;
        return x.type == KeyPress && x.xkey.keycode ? FromX::key : FromX::anything;
    }
#endif
    return FromX::nothing;
}

bool isNextAKey() {
    SDL_Event next;
    return SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 && next.type == SDL_KEYDOWN;
}

// Shift and its like are half a key.
bool isKeyOrTap(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN) return event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
    const SDL_Scancode key = event.key.keysym.scancode;
    return key < SDL_SCANCODE_LCTRL || key > SDL_SCANCODE_RGUI;
}

// Enter, Backspace and arrows write nothing themselves, nor does a key with Ctrl.
bool writes(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) return false;
    const SDL_Keycode key = event.key.keysym.sym;
    if (key & SDLK_SCANCODE_MASK) return key >= SDLK_KP_DIVIDE && key <= SDLK_KP_PERIOD && key != SDLK_KP_ENTER;
    return key >= SDLK_SPACE && key != SDLK_DELETE;
}

// What a key writes follows it at once. Input methods write plain letters, too: "ok" in the midst of Chinese.
bool isComposed(const SDL_Event& event, const SDL_Event& before) {
    if (event.type != SDL_TEXTINPUT) return event.type == SDL_TEXTEDITING || event.type == SDL_TEXTEDITING_EXT;
    return !writes(before) ||
           std::ranges::any_of(std::string_view(event.text.text), [](unsigned char byte) { return byte >= 0x80; });
}

bool isNothing(const SDL_Event& event) { return event.type == SDL_TEXTEDITING && !*event.edit.text; }

}  // namespace

// From 2.32.50 on, SDL 2 stands on SDL 3. That tells of no key but ours, and what it says of X can't be read later.
Input::Input() {
    SDL_version version;
    SDL_GetVersion(&version);
    onSdl3 = version.patch >= 50;
    if (!onSdl3) SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

bool Input::fetchesLate() const { return onSdl3 && std::string_view(SDL_GetCurrentVideoDriver()) == "x11"; }

const std::vector<SDL_Event>& Input::read() {
    const Uint64 start = SDL_GetTicks64(), share = std::min((start - lastRead) / 10, longestShare);
    lastRead = start;
    frame.clear();
    const auto hearAll = [this] {
        for (SDL_Event event; SDL_PollEvent(&event);) hear(event);
    };
    hearAll();
    // On SDL 3, an input method of X gets the next key only once SDL was asked what has become of the last one. On a
    // slow machine, once a frame is too seldom.
    while (onSdl3 && SDL_IsTextInputActive() && SDL_GetTicks64() - start < share) {
        SDL_Delay(1);
        hearAll();
    }
    order();
    return frame;
}

// SDL tells of a key before an input method of X, as uim, has taken it or given it back. A key is ours once X hands it
// on; where X tells nothing of the kind, at once.
void Input::hear(const SDL_Event& event) {
    const FromX news = heard(event);
    if (news != FromX::nothing) hearsX = true;
    if (news == FromX::key) {
        handedOn = isNextAKey();
        // Given back, SDL has told of it already; or taken, by one that SDL asks.
        if (!handedOn) frame.push_back(std::exchange(offered, {}).value_or(event));
    } else if (event.type == SDL_KEYDOWN && hearsX && !std::exchange(handedOn, false)) {
        offered = event;
    } else if (event.type != SDL_SYSWMEVENT) {
        frame.push_back(event);
    }
}

// Other input methods, as ibus, SDL asks itself. It hears of all keys in a frame before it fetches what was composed
// from those that were taken, which belongs in front of whatever the player did next.
void Input::order() {
    for (auto event = frame.begin(); event != frame.end(); ++event) {
        if (event->type == SDL_SYSWMEVENT) composing = true;
        if (event->type == SDL_TEXTEDITING) composing = !isNothing(*event);
        if (!isKeyOrTap(*event) || !std::exchange(composing, false)) continue;
        const bool isLast = hearsX && std::none_of(event, frame.end(),
                                                   [](const SDL_Event& later) { return later.type == SDL_SYSWMEVENT; });
        for (auto next = event + 1; next != frame.end(); ++next) {
            if (!isComposed(*next, next[-1])) continue;
            // Where one syllable makes way for another, that one follows at once.
            const bool ends = next->type == SDL_TEXTINPUT && next + 1 != frame.end() && isNothing(next[1]);
            std::rotate(event++, next, next + 1);
            if (ends && !isLast) break;
        }
    }
}

}  // namespace engine
