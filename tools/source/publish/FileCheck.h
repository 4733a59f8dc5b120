#pragma once

#include <string>
#include <vector>

// Throw, with name and line, when a file that an update brings is broken. `names` count from the project's folder.
namespace fileCheck {

// By itself, of whatever kind it is.
void requireWhole(const std::string& root, const std::vector<std::string>& names);
// That somebody gets to see its pictures: each takes the place of another, or is named by what is new as well.
void requireShown(const std::string& root, const std::string& release, const std::vector<std::string>& names);
// With all that it names. The game's modules have to be loaded, and the update to lie on its search paths.
void requireComplete(const std::vector<std::string>& names);

}  // namespace fileCheck
