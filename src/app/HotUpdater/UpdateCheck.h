#pragma once

#include <string>
#include <vector>

// Throws, with the reason, when the files of the update folders, the newest first, can't serve this build. `shipped` is
// the build's "res/".
//
// An update brings no code, and the code finds widgets by their names: so a layout has to keep every named widget of
// the one that ships. And where the game looks for its services is for the build to say alone.
void requireFitting(const std::vector<std::string>& folders, const std::string& shipped);
