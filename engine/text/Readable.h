#pragma once

#include <cstddef>
#include <string>

namespace engine {

// Both functions throw a runtime_error that describes the fault as "NAME:LINE: WHY", for the person who edits the file.

// Throws if the content isn't what the file's name promises, such as JSON or a catalogue, or if git has left both sides
// of a change in it.
void requireReadable(const std::string& name, const std::string& content);
// Reports any other fault, at `place` in the content. Always throws.
[[noreturn]] void refuse(const std::string& name, const std::string& content, std::size_t place,
                         const std::string& why);

}  // namespace engine
