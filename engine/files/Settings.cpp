#include "engine/files/Settings.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {

std::optional<Value> storedIn(const std::string& path) {
    auto stored = files.exists(path) ? fromJson(files.read(path)) : std::nullopt;
    if (stored && !stored->isMap()) stored.reset();
    return stored;
}

constexpr int pauseAfterFailure = 300;  // frames

std::string copyOf(const std::string& path) { return path + ".last"; }

}  // namespace

void Settings::open(std::string_view file) {
    path = file;
    changed = false;
    pause = 0;
    saved = Value::Map{};
    if (auto stored = storedIn(path)) {
        values = saved = std::move(*stored);
        return;
    }
    auto before = storedIn(copyOf(path));
    if (files.exists(path)) {
        log("the settings in {} cannot be read: starting with {}", path, before ? "those before" : "none");
        files.rename(path, path + ".broken");
    }
    changed = before.has_value();
    values = before ? std::move(*before) : Value::Map{};
}

int Settings::getInteger(std::string_view key, int fallback) const {
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>(values[key].integer(fallback), Limits::min(), Limits::max()));
}

void Settings::set(std::string_view key, Value value) {
    if (std::as_const(values)[key] == value) return;
    if (value.isAbsent())
        values.map().erase(values.map().find(key));
    else
        values[key] = std::move(value);
    changed = true;
    pause = 0;
}

bool Settings::save() {
    if (!changed || path.empty()) return true;
    // Keeps the last complete file beside the new one, so that damage to one of them never loses both.
    const bool kept = files.exists(path) && files.rename(path, copyOf(path));
    changed = !files.write(path, toJson(values), Files::Readers::owner);
    if (!changed)
        saved = values;
    else if (kept)
        files.rename(copyOf(path), path);
    return !changed;
}

void Settings::flush() {
    if (pause > 0) return void(--pause);
    if (!save()) pause = pauseAfterFailure;
}

}  // namespace engine
