#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/Value.h"

namespace engine {

// What lies around the game: the build's settings, the device, and the phone's own side of the program.
class Platform {
public:
    Platform();

    // Settings and records of the build under their global names (`QV_COUNTRY`, `origin_info` ...). A name that nobody
    // set answers an absent value.
    Value globals{Value::Map{}};
    const Value& global(std::string_view name) const { return globals[name]; }

    // Functions under global names, by which the phone's side calls into the game and the game finds what it
    // offers. A new one replaces the old. Calling an absent one does nothing and answers nothing.
    using Function = std::function<Value(const Value&)>;
    void offer(std::string_view name, Function function) { functions[std::string(name)] = std::move(function); }
    void withdraw(std::string_view name);
    bool offers(std::string_view name) const { return functions.find(name) != functions.end(); }
    std::optional<Value> call(std::string_view name, const Value& argument = {});

    // "android", "ios", "mac", "windows" or "linux".
    std::string name;
    bool isPhone() const { return name == "android" || name == "ios"; }

    // Opens a web page outside the game. Other kinds of addresses are refused: some systems would run what they name.
    bool openBrowser(const std::string& url);
    std::function<bool(const std::string& url)> browser;  // stands in for the system's own

    // A call of a static method of the phone's platform classes.
    struct StaticCall {
        std::string type, method;
        std::vector<Value> arguments = {};
        std::string signature = {};                      // Android: only where the method returns a value
        std::map<std::string, Function> functions = {};  // iOS: callbacks among the fields of the argument
    };
    // The method's result, absent for one that returns none; nothing when the call failed, as it does on the desktop.
    std::optional<Value> callStatic(const StaticCall& call) { return bridge ? bridge(call) : std::nullopt; }
    std::function<std::optional<Value>(const StaticCall&)> bridge;

private:
    std::map<std::string, Function, std::less<>> functions;
};

// The platform of the running game. A test may put a fresh one in its place.
inline Platform platform;

// Stands in for the phone's side while it lives: notes the calls, and answers those it was given answers for.
class RecordedBridge {
public:
    RecordedBridge();
    RecordedBridge(const RecordedBridge&) = delete;
    ~RecordedBridge();

    std::vector<Platform::StaticCall> calls;
    std::map<std::string, Value> answers;  // by method; any other call succeeds without a result
};

}  // namespace engine
