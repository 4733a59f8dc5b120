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
    // Called with the text that an input method is still composing. It replaces the text of the last call.
    virtual void composing(const std::string& utf8) = 0;
    virtual void pressed(Key key) = 0;
    virtual void detached() = 0;
    // Called on the receiver that had the keyboard last, while nobody has it. The receiver may take the keyboard again.
    virtual void offered() {}
};

// The keyboard, on screen or real, and the receiver that it types for.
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
    // If nothing has the keyboard, offers it to the receiver that had it last. Called in each frame, and as soon as
    // Enter has been handled.
    void offer() {
        if (!target && last) last->offered();
    }

    // Input from the window, passed on to the receiver.
    void typed(const std::string& utf8) {
        if (!isLate(utf8) && target) target->typed(utf8);
    }
    void pressed(Key key) {
        if (target) return target->pressed(key);
        if (key == Key::enter && enter) enter();
    }
    void composing(const std::string& utf8) {
        if (!utf8.empty()) late.clear();  // a new composition has begun
        if (target) target->composing(utf8);
    }
    // Call this when a receiver has kept or replaced text that an input method was still composing. The input method
    // may send that text all the same, a moment later or once the next receiver is there. The keyboard then ignores it.
    void expectLate(std::string composed) { late = std::move(composed); }
    // Whether, since the last call, a receiver has lost the keyboard while an input method was still composing text.
    bool wasCutOff() { return std::exchange(closed, false) && !late.empty(); }

    std::function<void()> back;   // the back key of a phone, Esc on the desktop
    std::function<void()> enter;  // the Enter key, while no receiver has the keyboard

private:
    // Whether this belongs to the text of expectLate(), which comes in pieces if it is long. A single byte doesn't: it
    // is a letter that a key has typed.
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
