#include "app/HotUpdater/UpdateFolders.h"

#include <algorithm>
#include <vector>

#include "app/HotUpdater/Manifest.h"
#include "app/public/QvFileUtils.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/scene/Guard.h"

using engine::files;

namespace {

constexpr bool Break_Point_Key = true;  // interrupted downloads are gone on with
constexpr const char* manifestFile = "/project.manifest";

std::string numbered(int index) { return QvFileUtilsModule::getDownloadPath() + "/CT" + std::to_string(index); }

bool isDivided() { return UpdateFolders::chosenUpdater() == "divide"; }

std::string versionIn(const std::string& file) {
    const auto decoded = engine::fromJson(files.read(file));
    return decoded ? (*decoded)["version"].text() : "";
}

bool isReadable(const std::string& manifest) { return Manifest::parse(files.read(manifest)).has_value(); }

bool isFinished(const std::string& folder) {
    return files.folderExists(folder + "/success") || UpdateFolders::checkTempFile(folder);
}

// Cut off, it goes on at the next start, before any of the files is read. False when the old and the new ones may stand
// mixed.
bool moveIn(const std::string& from, const std::string& to) {
    QvFileUtilsModule moves;
    bool done = true;
    for (const char* content : {"/res", "/src"}) moves.renameTempFiles(to + content, from + content);
    for (const auto& folder : moves.directory_Array) {
        files.remove(folder);  // a file of that name, from an older update
        done = files.createFolder(folder) && done;
    }
    for (const auto& [source, target] : moves.renameFile_Array) {
        files.removeFolder(target);
        files.createFolder(target.substr(0, target.rfind('/')));
        done = files.rename(source, target) && done;
    }
    done = done && files.rename(from + manifestFile, to + manifestFile);
    if (done) files.removeFolder(from);
    return done;
}

// An update for an older build would hide what the new build ships.
void dropOutdated() {
    const QvFileUtilsModule utils;
    utils.deleteOldFiles();
    if (!isDivided()) return;
    const std::string shipped = versionIn("project.manifest");
    const std::string have = versionIn(UpdateFolders::initDownloadPath().manifest);
    if (isNewerVersion(shipped, have)) utils.deleteDirAndWriteQvFile();
}

}  // namespace

namespace UpdateFolders {

std::string chosenUpdater() { return engine::platform.global("info")["updater"].text("divide"); }

void loadSearchPaths() {
    const std::string place = QvFileUtilsModule::getDownloadPath(), made = QvFileUtilsModule::getDownloadTempPath();
    auto paths = files.searchPaths();
    std::erase_if(paths, [&](const auto& path) { return path.starts_with(place); });
    files.setSearchPaths(paths);

    const bool waits = !isDivided() && files.folderExists(made) && checkTempFile(made);
    const bool isWhole = !waits || moveIn(made, place);
    engine::guarded("outdated updates", dropOutdated);

    std::vector<std::string> folders;  // the newest first
    if (isDivided()) {
        for (int index = initDownloadPath().file_index - 1; index >= 1; --index) folders.push_back(numbered(index));
    } else if (isWhole) {
        folders.push_back(place);
    }
    std::vector<std::string> order;
    for (const auto& folder : folders) {
        for (const char* below : {"/", "/res/", "/res/layouts/"}) order.push_back(folder + below);
    }
    order.insert(order.end(), paths.begin(), paths.end());
    files.setSearchPaths(order);
}

Choice initDownloadPath() {
    Choice choice;
    while (files.folderExists(numbered(choice.file_index)) && isFinished(numbered(choice.file_index))) {
        const std::string manifest = numbered(choice.file_index) + manifestFile;
        if (isReadable(manifest)) choice.manifest = manifest;
        ++choice.file_index;
    }
    choice.folder = numbered(choice.file_index);
    files.createFolder(choice.folder);
    if (choice.manifest.empty()) choice.manifest = files.fullPath("project.manifest");
    return choice;
}

bool checkTempFile(const std::string& path) {
    const bool looksFinished = files.exists(path + manifestFile) && !files.exists(path + manifestFile + ".temp");
    const bool hasContent = files.folderExists(path + "/res") || files.folderExists(path + "/src");
    bool interrupted = false;
    for (const auto& entry : files.list(path)) {
        if (entry.folder || !(entry.name.ends_with(".temp") || entry.name.ends_with(".zip"))) continue;
        interrupted = true;
        if (hasContent || !Break_Point_Key) files.remove(path + "/" + entry.name);
    }
    if (looksFinished && !interrupted) {
        const std::string version = versionIn(path + manifestFile);
        if (!version.empty() && version == versionIn(path + "/version.manifest"))
            return files.createFolder(path + "/success");
    }
    for (const char* file : {"/project.manifest", "/project.manifest.temp"}) files.remove(path + file);
    for (const char* folder : {"/res", "/src", "/unpacked"}) files.removeFolder(path + folder);
    return false;
}

}  // namespace UpdateFolders
