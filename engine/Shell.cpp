#include "engine/Shell.h"

#include <SDL.h>
#include <time.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>
#include <thread>
#include <utility>

#include "engine/Input.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Gl.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"

namespace engine {

namespace {

constexpr double longestFrame = 1;
constexpr double resizing = 0.3;  // seconds without a change until the window counts as resized
// Seconds from frame to frame. While the window isn't seen, the game goes on in longer steps.
constexpr double shownFrame = 1.0 / 60, unseenFrame = 0.1;
constexpr int mouse = 0;         // the mouse counts as a finger with this number
constexpr int firstFinger = 10;  // real fingers are numbered from here
constexpr Uint32 unopened = 0;   // SDL's id for a removed sound device that was not in use

// Returns the time in seconds. This clock goes on while the device sleeps, unlike the usual steady clock.
double now() {
#ifdef CLOCK_BOOTTIME
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + time.tv_nsec * 1e-9;
#else
    return SDL_GetTicks64() / 1000.0;
#endif
}

std::pair<int, int> pixelsOf(const Graphics& graphics) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(graphics.window.handle(), &width, &height);
    return {std::max(width, 1), std::max(height, 1)};
}

// Returns where in the window the loop's screen is shown. Black bars fill the rest.
Screen screenOf(const Loop& loop, const Graphics& graphics) {
    const auto [width, height] = pixelsOf(graphics);
    return fitted(loop.screenSize(), width, height);
}

void show(Loop& loop, Graphics& graphics) {
    Renderer& renderer = graphics.renderer;
    const Screen screen = screenOf(loop, graphics);
    if (gl.software) {
        if (!renderer.repaint(screen, [&] { loop.draw(renderer); })) return;
    } else {
        renderer.begin(screen);
        loop.draw(renderer);
        renderer.end();
    }
    graphics.window.present();
}

}  // namespace

struct Shell::Events {
    Graphics& graphics;
    Loop& loop;
    Shell& shell;
    bool inBackground = false;
    std::optional<double> sinceResized;
    SDL_Rect caret{};
    Input input{};
    const TextReceiver* receiver = loop.keyboard.receiver();

    void handle(const SDL_Event& event) {
        Dispatcher& touch = loop.dispatcher;
        switch (event.type) {
            case SDL_QUIT:
                loop.end();
                break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT) touch.fingerDown(mouse, at(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                touch.fingerMoved(mouse, at(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT) touch.fingerUp(mouse);
                break;
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                touch.wheel(at(x, y), event.wheel.preciseY);
                break;
            }
            case SDL_FINGERDOWN:
                touch.fingerDown(finger(event.tfinger), at(event.tfinger));
                break;
            case SDL_FINGERMOTION:
                touch.fingerMoved(finger(event.tfinger), at(event.tfinger));
                break;
            case SDL_FINGERUP:
                touch.fingerUp(finger(event.tfinger));
                break;
            case SDL_KEYDOWN:
                key(event.key.keysym, event.key.repeat);
                break;
            case SDL_TEXTINPUT:
                if (!loop.keyboard.receiver()) SDL_StopTextInput();
                loop.keyboard.typed(event.text.text);
                break;
            case SDL_TEXTEDITING:
                loop.keyboard.composing(event.edit.text);
                break;
            case SDL_TEXTEDITING_EXT:
                loop.keyboard.composing(event.editExt.text);
                SDL_free(event.editExt.text);
                break;
            case SDL_WINDOWEVENT:
                window(event.window.event);
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                background(true);
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                background(false);
                break;
            case SDL_RENDER_DEVICE_RESET:
                graphics.renew();
                break;
            case SDL_AUDIODEVICEREMOVED:
                if (!event.adevice.iscapture && event.adevice.which != unopened) audio.deviceGone();
                break;
        }
    }

    // Events are in points, and dense displays have more pixels than points.
    Vec2 pixelsPerPoint() const {
        const auto [width, height] = pixelsOf(graphics);
        const Size points = graphics.window.windowPoints();
        return {width / points.width, height / points.height};
    }
    Vec2 at(double x, double y) const {
        const Vec2 dense = pixelsPerPoint();
        return screenOf(loop, graphics).toDesign({x * dense.x, y * dense.y});
    }
    Vec2 at(const SDL_TouchFingerEvent& event) const {
        const Size points = graphics.window.windowPoints();
        return at(event.x * points.width, event.y * points.height);
    }
    static int finger(const SDL_TouchFingerEvent& event) {
        return firstFinger + static_cast<int>(event.fingerId % 1000);
    }

    // Shows or hides a phone's keyboard, and makes input methods start afresh. Does neither if the same field has the
    // keyboard again and no composition was cut off: Enter in the chat closes the field and reopens it, and in a slow
    // frame an input method may already have begun the next line's first letter.
    void followKeyboard() {
        const TextReceiver* before = std::exchange(receiver, loop.keyboard.receiver());
        const bool wasCutOff = loop.keyboard.wasCutOff();
        if (!wasCutOff && receiver == before) return;
        if (before) SDL_StopTextInput();
        if (receiver || (wasCutOff && input.fetchesLate())) SDL_StartTextInput();
    }

    // Tells input methods where the caret is, so that they show their candidates there.
    void followCaret() {
        const auto* field = dynamic_cast<const TextField*>(loop.keyboard.receiver());
        if (!field) return;
        const Screen screen = screenOf(loop, graphics);
        const Rect area = field->caretArea();
        const Vec2 dense = pixelsPerPoint();
        const double scale = screen.pixelsPerUnit();
        const SDL_Rect place{
            int((screen.viewport.x + area.x * scale) / dense.x),
            int((screen.windowHeight - screen.viewport.y - area.top() * scale) / dense.y),
            int(std::ceil(area.width * scale / dense.x)),
            int(std::ceil(area.height * scale / dense.y)),
        };
        if (SDL_RectEquals(&place, &caret)) return;
        caret = place;
        SDL_SetTextInputRect(&caret);
    }

    void noteResizing(double time) {
        if (!sinceResized || (*sinceResized += time) < resizing) return;
        sinceResized.reset();
        graphics.sharpen(screenOf(loop, graphics).pixelsPerUnit());
        if (shell.whenResized) guarded("a window handler", shell.whenResized);
    }

    void window(int event) {
        graphics.renderer.repaintAll();  // the window may have been uncovered
        if (event == SDL_WINDOWEVENT_SIZE_CHANGED) {
            graphics.window.resized();
            sinceResized = 0;
        }
        if (event == SDL_WINDOWEVENT_FOCUS_LOST) loop.dispatcher.cancelAll();  // a finger may be lifted outside
        if (event == SDL_WINDOWEVENT_MINIMIZED) background(true);
        if (event == SDL_WINDOWEVENT_RESTORED || (event == SDL_WINDOWEVENT_MAXIMIZED && inBackground))
            background(false);
    }

    bool isSeen() const {
        return !inBackground &&
               !(SDL_GetWindowFlags(graphics.window.handle()) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
    }

    void background(bool entered) {
        inBackground = entered;
        audio.setSuspended(entered);
        if (entered) loop.dispatcher.cancelAll();
        const auto callback = entered ? shell.whenInBackground : shell.whenInForeground;
        if (callback) guarded("a background handler", callback);
    }

    void key(const SDL_Keysym& pressed, bool held) {
        if (pressed.sym == SDLK_ESCAPE || pressed.sym == SDLK_AC_BACK) {
            if (!held && loop.keyboard.back) guarded("the back key", loop.keyboard.back);
            return;
        }
        auto* field = dynamic_cast<TextField*>(loop.keyboard.receiver());
        const bool command = pressed.mod & (KMOD_CTRL | KMOD_GUI);
        if (field && pressed.sym == SDLK_a && command) return field->selectAll();
        if (field && pressed.sym == SDLK_v && command) {
            char* text = SDL_GetClipboardText();
            field->paste(text);
            SDL_free(text);
            return;
        }
        constexpr std::pair<int, Key> keys[] = {{SDLK_RETURN, Key::enter},
                                                {SDLK_KP_ENTER, Key::enter},
                                                {SDLK_BACKSPACE, Key::erase},
                                                {SDLK_LEFT, Key::left},
                                                {SDLK_DELETE, Key::deleteForward},
                                                {SDLK_RIGHT, Key::right},
                                                {SDLK_HOME, Key::home},
                                                {SDLK_END, Key::end}};
        for (const auto& [code, meaning] : keys) {
            if (pressed.sym != code || (held && meaning == Key::enter)) continue;
            return guarded("a key", [&] { loop.keyboard.pressed(meaning); });
        }
    }
};

Size Shell::screenIn(const Graphics& graphics) {
    const auto [width, height] = pixelsOf(graphics);
    return screenFor(width, height).visible;
}

Shell::Shell(Graphics& graphics, Loop& loop)
    : events(new Events{graphics, loop, *this}), graphics(graphics), loop(loop) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else long compositions come in pieces
    graphics.textures.decodeAhead();
    if (!loop.keyboard.receiver()) SDL_StopTextInput();
}

Shell::~Shell() = default;

void Shell::setTitle(const std::string& title) { SDL_SetWindowTitle(graphics.window.handle(), title.c_str()); }

void Shell::run() {
    double last = now(), due = last;
    while (!loop.hasEnded()) {
        // The next frame is due one step after the last one was due, so that late wake-ups don't add up. Lost time is
        // not made up for.
        due = std::max(due + (events->isSeen() ? shownFrame : unseenFrame), now());
        std::this_thread::sleep_for(std::chrono::duration<double>(due - now()));
        const double time = now(), real = time - last;
        last = time;
        loop.step(std::min(real, longestFrame), real, [&] {
            for (const SDL_Event& event : events->input.read()) events->handle(event);
        });
        events->followKeyboard();
        events->followCaret();
        events->noteResizing(real);
        if (events->isSeen()) show(loop, graphics);
    }
}

}  // namespace engine
