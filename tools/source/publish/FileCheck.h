#pragma once

#include <string>
#include <vector>

// These functions check the files of an update. If a file is broken, they throw an error that names file and line.
// `names` are relative to the project's folder.
namespace fileCheck {

// Checks each file by itself, whatever its kind.
void requireWhole(const std::string& root, const std::vector<std::string>& names);
// Checks that each new picture will be seen: it replaces another one, or a changed file of the update names it.
void requireShown(const std::string& root, const std::string& release, const std::vector<std::string>& names);
// Checks that everything that the changed layouts name exists. The game's modules must be loaded, and the update must
// be on its search paths.
void requireComplete(const std::vector<std::string>& names);

}  // namespace fileCheck
