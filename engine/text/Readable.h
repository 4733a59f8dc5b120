#pragma once

#include <cstddef>
#include <string>

namespace engine {

// Both throw a fault of a file as "NAME:LINE: WHY", for who edits it.

// When no program can read it for what its name says: JSON, a catalogue, or any text in which git has left both sides
// of a change.
void requireReadable(const std::string& name, const std::string& content);
// Whatever else is wrong at that place.
[[noreturn]] void refuse(const std::string& name, const std::string& content, std::size_t place,
                         const std::string& why);

}  // namespace engine
