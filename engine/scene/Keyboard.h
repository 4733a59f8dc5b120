#pragma once

#include <functional>
#include <string>
#include <utility>

namespace engine {

enum class Key { enter, erase, deleteForward, left, right, home, end };

// Whatever takes typed text while the keyboard is attached to it.
class TextReceiver {
public:
    virtual ~TextReceiver() = default;
    virtual void typed(const std::string& utf8) = 0;
    // Text that an input method is still putting together; it replaces what was given last.
    virtual void composing(const std::string& utf8) = 0;
    virtual void pressed(Key key) = 0;
    virtual void detached() = 0;
    // Nobody has the keyboard, and this was the last who had it.
    virtual void offered() {}
};

// The one keyboard, on screen or real, and who it types for.
class Keyboard {
public:
    void attach(TextReceiver& receiver) {
        if (target == &receiver) return;
        detach();
        target = last = &receiver;
    }
    void detach() {
        if (TextReceiver* old = std::exchange(target, nullptr)) {
            closed = true;
            old->detached();
        }
    }
    void forget(TextReceiver& receiver) {
        if (last == &receiver) last = nullptr;
        if (target != &receiver) return;
        target = nullptr;
        closed = true;
    }
    TextReceiver* receiver() const { return target; }
    // In each frame, and as soon as Enter has done its work.
    void offer() {
        if (!target && last) last->offered();
    }

    // What the window hears, for the receiver.
    void typed(const std::string& utf8) {
        if (!isLate(utf8) && target) target->typed(utf8);
    }
    void pressed(Key key) {
        if (target) return target->pressed(key);
        if (key == Key::enter && enter) enter();
    }
    void composing(const std::string& utf8) {
        if (!utf8.empty()) late.clear();  // a new one has begun
        if (target) target->composing(utf8);
    }
    // A receiver has kept or replaced what an input method was still putting together. That comes all the same, if at
    // all: a moment later, or once the next receiver is there.
    void expectLate(std::string composed) { late = std::move(composed); }
    // Whether a receiver has left in the middle of that since this was last asked.
    bool wasCutOff() { return std::exchange(closed, false) && !late.empty(); }

    std::function<void()> back;   // the back key of a phone, Esc on the desktop
    std::function<void()> enter;  // while nobody types

private:
    // Long text comes in pieces. A single byte is a letter that a key has typed.
    bool isLate(const std::string& utf8) {
        if (utf8.size() < 2 || !late.starts_with(utf8)) return false;
        late.erase(0, utf8.size());
        return true;
    }

    TextReceiver *target = nullptr, *last = nullptr;
    std::string late;
    bool closed = false;
};

}  // namespace engine
