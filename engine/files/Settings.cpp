#include "engine/files/Settings.h"

#include <algorithm>
#include <limits>

#include "engine/Log.h"
#include "engine/files/Files.h"

namespace engine {

void Settings::open(std::string_view file) {
    path = file;
    values = Value::Map{};
    changed = false;
    if (!files.exists(path)) return;
    auto stored = fromJson(files.read(path));
    if (stored && stored->isMap()) {
        values = std::move(*stored);
        return;
    }
    log("the settings in {} cannot be read: starting without them", path);
    files.rename(path, path + ".broken");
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
    files.write(path, toJson(values), Files::Readers::owner);
}

}  // namespace engine
