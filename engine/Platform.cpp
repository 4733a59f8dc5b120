#include "engine/Platform.h"

#include <SDL_misc.h>
#ifdef __APPLE__
#include <TargetConditionals.h>
#endif

#include "engine/Log.h"

namespace engine {

Platform::Platform() {
#if defined(__ANDROID__)
    name = "android";
#elif defined(__APPLE__)
    name = TARGET_OS_IPHONE ? "ios" : "mac";
#elif defined(_WIN32)
    name = "windows";
#else
    name = "linux";
#endif
}

void Platform::withdraw(std::string_view name) {
    if (const auto found = functions.find(name); found != functions.end()) functions.erase(found);
}

std::optional<Value> Platform::call(std::string_view name, const Value& argument) {
    const auto found = functions.find(name);
    if (found == functions.end()) return std::nullopt;
    const Function function = found->second;  // a copy, as the function may replace itself
    return function(argument);
}

bool Platform::openBrowser(const std::string& url) {
    if (!url.starts_with("https://") && !url.starts_with("http://")) {
        log("not a web page: {}", url);
        return false;
    }
    return browser ? browser(url) : SDL_OpenURL(url.c_str()) == 0;
}

RecordedBridge::RecordedBridge() {
    platform.bridge = [this](const Platform::StaticCall& call) -> std::optional<Value> {
        calls.push_back(call);
        const auto answer = answers.find(call.method);
        return answer == answers.end() ? Value() : answer->second;
    };
}

RecordedBridge::~RecordedBridge() { platform.bridge = nullptr; }

}  // namespace engine
