#pragma once

#include <string>
#include <string_view>

// What lies in the folder of an update. Players have such folders, some made by older builds, so all names stay.
namespace UpdateFiles {

// Which version it is, and of which packages. It comes last: without it the folder holds no update. Looked for by its
// name alone, it is that of the files that the game has now.
constexpr const char* manifest = "project.manifest";
constexpr const char* version = "version.manifest";  // names the same version, if all is in place
constexpr const char* content[] = {"res", "src"};    // goes before what the game ships with
constexpr const char* success = "success";           // an empty folder: an earlier start has found the update whole

// While it is made: its manifest, its packages on their way (once fetched, they have their own names), what they hold.
constexpr const char* fetchedManifest = "project.manifest.temp";
inline std::string underWay(const std::string& package) { return package + ".temp"; }
constexpr const char* unpacked = "unpacked";

// Whether the file is what an interrupted update leaves.
bool isLeftover(std::string_view name);
// Packages lie beside all of these, and must neither leave the folder nor take the place of another file.
bool mayBePackage(std::string_view name);
bool hasContent(const std::string& folder);

}  // namespace UpdateFiles
