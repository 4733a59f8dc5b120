#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/Value.h"

namespace engine {

// What surrounds the game: build settings, the device, and the phone's native side.
class Platform {
public:
    Platform();

    // Settings and records of the build under their global names (`QV_COUNTRY`, `origin_info` ...). A name that isn't
    // set gives an absent value.
    Value globals{Value::Map{}};
    const Value& global(std::string_view name) const { return globals[name]; }

    // Functions that the game offers under global names. The phone's native side calls them, and so does the game
    // itself. A new function replaces the old one of that name. Calling one that doesn't exist does nothing and returns
    // nothing.
    using Function = std::function<Value(const Value&)>;
    void offer(std::string_view name, Function function) { functions[std::string(name)] = std::move(function); }
    void withdraw(std::string_view name);
    bool offers(std::string_view name) const { return functions.find(name) != functions.end(); }
    std::optional<Value> call(std::string_view name, const Value& argument = {});

    // "android", "ios", "mac", "windows" or "linux".
    std::string name;
    bool isPhone() const { return name == "android" || name == "ios"; }

    // Opens a web page outside the game. Refuses any other kind of address, as some systems would run the program that
    // it names.
    bool openBrowser(const std::string& url);
    std::function<bool(const std::string& url)> browser;  // if set, used instead of the system's browser

    // A call of a static method of the phone's platform classes.
    struct StaticCall {
        std::string type, method;
        std::vector<Value> arguments = {};
        std::string signature = {};                      // Android: only where the method returns a value
        std::map<std::string, Function> functions = {};  // iOS: callbacks among the fields of the argument
    };
    // Returns the method's result, or an absent value if it has none; nothing if the call failed, as every
    // call does on the desktop.
    std::optional<Value> callStatic(const StaticCall& call) { return bridge ? bridge(call) : std::nullopt; }
    std::function<std::optional<Value>(const StaticCall&)> bridge;

private:
    std::map<std::string, Function, std::less<>> functions;
};

// The platform of the running game. A test may put a fresh one in its place.
inline Platform platform;

// Stands in for the phone's native side while it exists: records the calls, and returns the `answers` set for them.
class RecordedBridge {
public:
    RecordedBridge();
    RecordedBridge(const RecordedBridge&) = delete;
    ~RecordedBridge();

    std::vector<Platform::StaticCall> calls;
    std::map<std::string, Value> answers;  // by method; any other call succeeds without a result
};

}  // namespace engine
