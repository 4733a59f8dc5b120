#pragma once

#include <string>
#include <string_view>

#include "engine/files/Value.h"

namespace engine {

// What the player's device remembers between starts, by key. A change counts at once and reaches the disk at the end of
// the frame, so a slider may write on every move and a crash in the next frame still loses nothing.
class Settings {
public:
    // Takes in the stored values. A file that cannot be understood is kept aside, and those before the last change
    // count, which lie in a file beside it. Settings that were never opened live in memory only.
    void open(std::string_view path);

    // A stored number is read as either kind, whichever way it was written.
    bool getTruth(std::string_view key, bool fallback = false) const { return values[key].truth(fallback); }
    int getInteger(std::string_view key, int fallback = 0) const;
    double getNumber(std::string_view key, double fallback = 0) const { return values[key].number(fallback); }
    std::string getText(std::string_view key, std::string_view fallback = "") const {
        return values[key].text(fallback);
    }
    const Value& get(std::string_view key) const { return values[key]; }
    bool has(std::string_view key) const { return !values[key].isAbsent(); }

    void set(std::string_view key, Value value);
    void remove(std::string_view key) { set(key, {}); }

    // Whether all of it is on the disk now.
    bool save();
    // The same at the end of every frame. Where there was no room it waits a while, or for the next change, before it
    // tries again.
    void flush();
    // Whether the next start will find this value.
    bool isSaved(std::string_view key) const { return path.empty() || saved[key] == values[key]; }

private:
    std::string path;
    Value values{Value::Map{}}, saved{Value::Map{}};
    bool changed = false;
    int pause = 0;  // in frames
};

// The settings of the running game.
inline Settings settings;

}  // namespace engine
