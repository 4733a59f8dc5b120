#include "engine/KeyFilter.h"

#include <SDL.h>
#include <SDL_syswm.h>  // brings X's macros along: they stay in this file

#include <utility>

namespace engine {

namespace {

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

}  // namespace

// From 2.32.50 on, SDL 2 stands on SDL 3. That tells of no key but ours, and what it says of X can't be read later.
KeyFilter::KeyFilter() {
    SDL_version version;
    SDL_GetVersion(&version);
    if (version.patch < 50) SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

std::optional<SDL_KeyboardEvent> KeyFilter::pass(const SDL_Event& event) {
    const FromX news = heard(event);
    if (news != FromX::nothing) hearsX = true;
    if (news == FromX::key) {
        handedOn = isNextAKey();
        if (!handedOn) return std::exchange(offered, {});  // given back: SDL has told of it already
    }
    if (event.type != SDL_KEYDOWN) return {};
    if (!hearsX || std::exchange(handedOn, false)) return event.key;
    offered = event.key;
    return {};
}

}  // namespace engine
