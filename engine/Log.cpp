#include "engine/Log.h"

#include <cstdio>

namespace engine {

namespace {
LogSink logSink;
}

void logLine(std::string_view line) {
    if (logSink) return logSink(line);
    // One call for each line, so that lines of several programs on one terminal stay whole.
    const std::string whole = std::string(line) + '\n';
    std::fwrite(whole.data(), 1, whole.size(), stderr);
}

LogSink setLogSink(LogSink sink) { return std::exchange(logSink, std::move(sink)); }

}  // namespace engine
