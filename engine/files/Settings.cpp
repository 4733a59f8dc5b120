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

std::string copyOf(const std::string& path) { return path + ".last"; }

}  // namespace

void Settings::open(std::string_view file) {
    path = file;
    changed = false;
    if (auto stored = storedIn(path)) {
        values = std::move(*stored);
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
}

void Settings::flush() {
    if (!changed || path.empty()) return;
    // Also after a failure: with a full disk the next change tries again, not every frame.
    changed = false;
    // What stood until now is whole, and stays beside: nothing that befalls one file takes both.
    const bool kept = files.exists(path) && files.rename(path, copyOf(path));
    if (!files.write(path, toJson(values), Files::Readers::owner) && kept) files.rename(copyOf(path), path);
}

}  // namespace engine
