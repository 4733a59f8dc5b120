#pragma once

#include <string>
#include <string_view>

// What the folder of an update holds. Players have such folders, some made by older builds, so the names must not
// change.
namespace UpdateFiles {

// Names the version and its packages. It is written last: without it, the folder holds no update. Looked up by its name
// alone, it is the manifest of the files that the game has now.
constexpr const char* manifest = "project.manifest";
constexpr const char* version = "version.manifest";  // names the same version, if all is in place
constexpr const char* content[] = {"res", "src"};    // hides what the game ships with
constexpr const char* success = "success";           // an empty folder: an earlier start has found the update whole

// These exist only while an update is being made.
constexpr const char* fetchedManifest = "project.manifest.temp";
// The name of a package while it is fetched. Afterwards it has its own name.
inline std::string underWay(const std::string& package) { return package + ".temp"; }
constexpr const char* unpacked = "unpacked";  // the folder with the files of the packages

// Whether a file of this name is left over from an interrupted update.
bool isLeftover(std::string_view name);
// Whether a package may have this name. Packages lie beside all of these files, and must neither leave the folder nor
// replace another file.
bool mayBePackage(std::string_view name);
bool hasContent(const std::string& folder);

}  // namespace UpdateFiles
