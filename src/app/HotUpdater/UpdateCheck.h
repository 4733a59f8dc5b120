#pragma once

#include <string>
#include <vector>

// Throws, with the reason, if the files in the update folders don't fit this build. `folders` begins with the newest;
// `shipped` is the build's "res/".
//
// An update brings no code, and the code finds widgets by their names. So a layout has to keep every named widget of
// the one that ships. And only the build may say where the game looks for its services.
void requireFitting(const std::vector<std::string>& folders, const std::string& shipped);
