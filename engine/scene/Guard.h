#pragma once

#include <exception>
#include <string>

#include "engine/Log.h"

namespace engine {

// Runs a callback. If it throws, the error is logged and the game goes on.
template <class Callback>
void guarded(const char* where, Callback&& callback) {
    try {
        callback();
    } catch (const std::exception& error) {
        logLine(std::string("error in ") + where + ": " + error.what());
    } catch (...) {
        logLine(std::string("unknown error in ") + where);
    }
}

}  // namespace engine
