#include "engine/Shell.h"

#include <SDL_misc.h>
#ifdef __APPLE__
#include <TargetConditionals.h>
#endif

#include "engine/Log.h"

namespace engine {

Shell::Shell() {
#if defined(__ANDROID__)
    platform = "android";
#elif defined(__APPLE__)
    platform = TARGET_OS_IPHONE ? "ios" : "mac";
#else
    platform = "windows";
#endif
}

void Shell::withdraw(std::string_view name) {
    if (const auto found = functions.find(name); found != functions.end()) functions.erase(found);
}

std::optional<Value> Shell::call(std::string_view name, const Value& argument) {
    const auto found = functions.find(name);
    if (found == functions.end()) return std::nullopt;
    const Function function = found->second;  // it may replace itself
    return function(argument);
}

bool Shell::openBrowser(const std::string& url) {
    if (!url.starts_with("https://") && !url.starts_with("http://")) {
        log("not a web page: {}", url);
        return false;
    }
    return browser ? browser(url) : SDL_OpenURL(url.c_str()) == 0;
}

RecordedBridge::RecordedBridge() {
    shell.bridge = [this](const Shell::StaticCall& call) -> std::optional<Value> {
        calls.push_back(call);
        const auto answer = answers.find(call.method);
        return answer == answers.end() ? Value() : answer->second;
    };
}

RecordedBridge::~RecordedBridge() { shell.bridge = nullptr; }

}  // namespace engine
