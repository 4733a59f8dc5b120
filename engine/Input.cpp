#include "engine/Input.h"

#include <SDL.h>
#include <SDL_syswm.h>  // defines X's macros, too, so it is included only here

#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "engine/Strings.h"

namespace engine {

namespace {

constexpr Uint64 longestShare = 20;  // ms of a frame that read() may wait for input methods

enum class FromX { nothing, anything, key };

FromX heard([[maybe_unused]] const SDL_Event& event) {
#ifdef SDL_VIDEO_DRIVER_X11
    if (event.type == SDL_SYSWMEVENT && event.syswm.msg->subsystem == SDL_SYSWM_X11) {
        // Text from an input method also arrives as a key press, but with key code 0.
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

// Shift and other modifiers don't count: they are only half of a key combination.
bool isKeyOrTap(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN) return event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
    const SDL_Scancode key = event.key.keysym.scancode;
    return key < SDL_SCANCODE_LCTRL || key > SDL_SCANCODE_RGUI;
}

// Whether an input method has taken this key. The frame then holds X's event in place of SDL's.
bool isTaken(const SDL_Event& event) { return event.type == SDL_SYSWMEVENT; }

enum class Text { none, composing, cleared, written };

Text textOf(const SDL_Event& event) {
    if (event.type == SDL_TEXTINPUT) return Text::written;
    if (event.type == SDL_TEXTEDITING) return *event.edit.text ? Text::composing : Text::cleared;
    return event.type == SDL_TEXTEDITING_EXT ? Text::composing : Text::none;
}

// Whether a key writes a character. Enter, Backspace, arrows and Ctrl+V don't.
bool writes(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) return false;
    const SDL_Keycode key = event.key.keysym.sym;
    if (key & SDLK_SCANCODE_MASK) return key >= SDLK_KP_DIVIDE && key <= SDLK_KP_PERIOD && key != SDLK_KP_ENTER;
    return key >= SDLK_SPACE && key != SDLK_DELETE;
}

using Place = std::vector<SDL_Event>::iterator;

// Whether the text was composed by an input method. Text that a key has written comes directly after that key. All
// other text was composed, even plain letters, such as "ok" in the middle of Chinese.
bool isComposed(Place event) {
    const Text text = textOf(*event);
    return text == Text::written ? !writes(event[-1]) : text != Text::none;
}

// Whether a word ends before this event. A syllable is cleared just before it is written, so these two events belong
// together. When one Hangul syllable gives way to the next, the next follows at once, so the word doesn't end there.
bool isBetweenWords(Place event) {
    const Text before = textOf(event[-1]), text = textOf(*event);
    if (before == Text::written) return text != Text::composing || !utf8::isHangul(event[-1].text.text);
    return before == Text::cleared && text != Text::written;
}

// Hangul is written by the key that follows it, and that key also starts composing the next syllable. So it doesn't
// count.
bool isOfItsOwnKey(const SDL_Event& event) {
    const Text text = textOf(event);
    return text == Text::composing || (text == Text::written && !utf8::isHangul(event.text.text));
}

// Returns where the text composed from earlier keys ends. After it comes the text of the keys that were taken later.
// Not each of them composes something: Backspace doesn't, nor does the key that switches to Latin letters. So this
// returns the end of the word where the numbers of keys and texts match best.
Place endOfEarlier(Place begin, Place end, std::ptrdiff_t takenLater) {
    Place best = end;
    std::ptrdiff_t least = takenLater;
    for (Place event = end - 1; event > begin; --event) {
        if (isOfItsOwnKey(*event)) --takenLater;
        if (!isBetweenWords(event) || std::abs(takenLater) >= least) continue;
        best = event;
        least = std::abs(takenLater);
    }
    return best;
}

// Like endOfEarlier(), for when X doesn't report which keys were taken. Only the first word is certain to come from
// earlier keys. When one syllable gives way to the next, the next follows at once, so the word doesn't end there.
Place endOfWord(Place begin, Place end) {
    const Place last = std::adjacent_find(begin, end, [](const SDL_Event& event, const SDL_Event& next) {
        return textOf(event) == Text::written && textOf(next) == Text::cleared;
    });
    return last == end ? end : last + 1;
}

}  // namespace

// From 2.32.50 on, SDL 2 is a layer on top of SDL 3. SDL 3 reports only the keys that are left to the game, and its X
// events can't be read afterwards.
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
    // On SDL 3, an X input method gets the next key only once SDL has been asked what became of the last one. On a slow
    // machine, once a frame is too seldom.
    while (onSdl3 && SDL_IsTextInputActive() && SDL_GetTicks64() - start < share) {
        SDL_Delay(1);
        hearAll();
    }
    order();
    return frame;
}

// SDL reports a key before an X input method, such as uim, has taken it or given it back. So a key counts only once X
// has handed it on. If there are no X events, it counts at once.
void Input::hear(const SDL_Event& event) {
    const FromX news = heard(event);
    if (news != FromX::nothing) hearsX = true;
    if (news == FromX::key) {
        handedOn = isNextAKey();
        // Either an X input method has given the key back, and SDL has already reported it (`offered`), or an input
        // method that SDL asks has taken it.
        if (!handedOn) frame.push_back(std::exchange(offered, {}).value_or(event));
    } else if (event.type == SDL_KEYDOWN && hearsX && !std::exchange(handedOn, false)) {
        offered = event;
    } else if (event.type != SDL_SYSWMEVENT) {
        frame.push_back(event);
    }
}

// Moves composed text in front of the tap, or the key left to the game, that came after it. This is needed for input
// methods that SDL itself asks, such as ibus: SDL reports all keys of a frame before it fetches the text that these
// methods have composed.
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
