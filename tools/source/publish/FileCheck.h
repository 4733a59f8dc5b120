#pragma once

#include <string>
#include <vector>

// Throw, with name and line, when a file that an update brings is broken. `names` count from the project's folder.
namespace fileCheck {

// By itself, of whatever kind it is.
void requireWhole(const std::string& root, const std::vector<std::string>& names);
// With all that it names. The game's modules have to be loaded, and the update to lie on its search paths.
void requireComplete(const std::vector<std::string>& names);

}  // namespace fileCheck
