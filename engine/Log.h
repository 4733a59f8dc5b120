#pragma once

#include <functional>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Logs to the error output: one clear line for each event.
namespace engine {

void logLine(std::string_view line);

// Puts the values in place of the "{}" of a pattern, in order: formatted("{} of {}", 3, 5).
template <class... Values>
std::string formatted(std::string_view pattern, const Values&... values) {
    std::ostringstream out;
    const auto upToNextPlace = [&] {
        const auto place = pattern.find("{}");
        out << pattern.substr(0, place);
        pattern.remove_prefix(place == pattern.npos ? pattern.size() : place + 2);
    };
    ((upToNextPlace(), out << values), ...);
    out << pattern;
    return std::move(out).str();
}

template <class... Values>
void log(std::string_view pattern, const Values&... values) {
    if constexpr (sizeof...(values) == 0)
        logLine(pattern);
    else
        logLine(formatted(pattern, values...));
}

// Sends all lines to `sink` instead of the error output. An empty sink restores the error output. Returns the previous
// sink.
using LogSink = std::function<void(std::string_view line)>;
LogSink setLogSink(LogSink sink);

// Collects what is logged while it exists.
class LogCapture {
public:
    LogCapture() : before(setLogSink([this](std::string_view line) { lines.emplace_back(line); })) {}
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;
    ~LogCapture() { setLogSink(std::move(before)); }

    std::vector<std::string> lines;

private:
    LogSink before;
};

}  // namespace engine
