#pragma once

#include <exception>
#include <string>

#include "engine/Log.h"

namespace engine {

// Runs a callback at the engine's edge: an error in it is logged, and the loop goes on.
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
