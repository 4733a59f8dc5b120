#pragma once

#include <string>
#include <string_view>

#include "engine/files/Value.h"

namespace engine {

// What the player's device remembers between starts, by key. A change counts at once and reaches the disk at the end of
// the frame, so a slider may write on every move and a crash in the next frame still loses nothing.
class Settings {
public:
    // Loads the stored values. If the file can't be read, it is renamed and kept. The values from before the last
    // change are then read from a second file beside it. Without a call of open(), settings live in memory only.
    void open(std::string_view path);

    // getInteger() and getNumber() read any stored number, whichever kind was written.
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

    // Writes what has changed. Returns whether everything is on the disk now.
    bool save();
    // Call at the end of every frame, to save what has changed. After a failure, such as a full disk, flush() tries
    // again after a while or with the next change.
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
