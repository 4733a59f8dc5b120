#pragma once

#include <string_view>

// Whether a line of the client's log tells of something missing or of an error that was caught.
inline bool isComplaint(std::string_view line) {
    for (const char* sign :
         {"Picture missing", "Picture broken", "there is no layout", "there is no scene", ".xml:", "No figure from",
          "No armature", "has no movement", "has no animation", "error in", "language.json", "No font holds"}) {
        if (line.find(sign) != line.npos) return true;
    }
    return false;
}
