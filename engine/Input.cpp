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

// A key that an input method has taken stays in the frame as what X said of it.
bool isTaken(const SDL_Event& event) { return event.type == SDL_SYSWMEVENT; }

enum class Text { none, composing, cleared, written };

Text textOf(const SDL_Event& event) {
    if (event.type == SDL_TEXTINPUT) return Text::written;
    if (event.type == SDL_TEXTEDITING) return *event.edit.text ? Text::composing : Text::cleared;
    return event.type == SDL_TEXTEDITING_EXT ? Text::composing : Text::none;
}

// Enter, Backspace, arrows and Ctrl+V write nothing.
bool writes(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) return false;
    const SDL_Keycode key = event.key.keysym.sym;
    if (key & SDLK_SCANCODE_MASK) return key >= SDLK_KP_DIVIDE && key <= SDLK_KP_PERIOD && key != SDLK_KP_ENTER;
    return key >= SDLK_SPACE && key != SDLK_DELETE;
}

using Place = std::vector<SDL_Event>::iterator;

// What a key writes follows it at once. All else was composed, plain letters too: "ok" in the midst of Chinese.
bool isComposed(Place event) {
    const Text text = textOf(*event);
    return text == Text::written ? !writes(event[-1]) : text != Text::none;
}

// A syllable is cleared just before it is written.
bool isBetweenWords(Place event) {
    const Text before = textOf(event[-1]);
    return before == Text::written || (before == Text::cleared && textOf(*event) != Text::written);
}

// Where what was composed from earlier keys ends: each key that was taken later has composed something, too.
Place endOfEarlier(Place begin, Place end, std::ptrdiff_t takenLater) {
    if (takenLater == 0) return end;
    for (Place event = end - 1; event > begin; --event) {
        if (textOf(*event) != Text::cleared) --takenLater;
        if (takenLater <= 0 && isBetweenWords(event)) return event;
    }
    return end;
}

// The same, where nobody tells of the keys that were taken: one word is sure. Where a syllable makes way for another,
// that one follows at once.
Place endOfWord(Place begin, Place end) {
    const Place last = std::adjacent_find(begin, end, [](const SDL_Event& event, const SDL_Event& next) {
        return textOf(event) == Text::written && textOf(next) == Text::cleared;
    });
    return last == end ? end : last + 1;
}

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
// from those that were taken. What they had composed before a key that was left to us, or a tap, belongs in front of
// it.
void Input::order() {
    for (Place event = frame.begin(); event != frame.end(); ++event) {
        const Text text = textOf(*event);
        if (isTaken(*event)) composing = true;
        if (text != Text::none) composing = text == Text::composing;
        if (!isKeyOrTap(*event) || !std::exchange(composing, false)) continue;
        Place begin = event + 1;
        while (begin != frame.end() && !isComposed(begin)) ++begin;
        Place end = begin;
        while (end != frame.end() && textOf(*end) != Text::none) ++end;
        end = hearsX ? endOfEarlier(begin, end, std::count_if(event, begin, isTaken)) : endOfWord(begin, end);
        event = std::rotate(event, begin, end);
    }
}

}  // namespace engine
