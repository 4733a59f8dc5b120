#include "app/HotUpdater/UpdateFolders.h"

#include <algorithm>
#include <vector>

#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/UpdateCheck.h"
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

// ---- updates on trial ----

// What is noted beside the updates, and goes with them.
std::string note(const char* name) { return QvFileUtilsModule::getDownloadPath() + "/" + name; }
constexpr const char* provedNote = "proved";    // the newest version with which the game was entered
constexpr const char* asideNote = "put_aside";  // those that are of no use, each in brackets
constexpr const char* untoldNote = "untold";
constexpr const char* lostNote = "lost";  // the version of each start that neither entered the game nor ended, likewise
constexpr int mostLost = 2;

std::string inBrackets(std::string_view version) { return "[" + std::string(version) + "]"; }

// Update folders, the newest first, in front of what the game ships with.
using Folders = std::vector<std::string>;
void search(const Folders& folders) {
    std::vector<std::string> order;
    for (const auto& folder : folders) {
        for (const char* below : {"/", "/res/", "/res/layouts/"}) order.push_back(folder + below);
    }
    for (const auto& path : files.searchPaths()) {
        if (!path.starts_with(QvFileUtilsModule::getDownloadPath())) order.push_back(path);
    }
    files.setSearchPaths(order);
}

struct Start {
    const UpdateFolders::Trial& trial;
    const std::string lost = files.read(note(lostNote));  // those before this one

    void requireSurvived(const std::string& version) const {
        int count = 0;
        for (auto at = lost.find(inBrackets(version)); at != lost.npos; at = lost.find(inBrackets(version), at + 1))
            ++count;
        if (count >= mostLost) throw std::runtime_error("the game never came back from it");
        files.write(note(lostNote), lost + inBrackets(version));
    }
};

// Whether the first of the folders may stay. If not, it is gone afterwards.
bool passes(const Folders& folders, const Start& start) {
    const std::string& newest = folders.front();
    const std::string version = versionIn(newest + manifestFile);
    if (version == files.read(note(provedNote))) return true;
    const std::string manifest = files.fullPath("project.manifest");
    try {
        start.requireSurvived(version);
        requireFitting(newest, manifest.substr(0, manifest.rfind('/') + 1));
        search(folders);
        start.trial();
        search({});
        return true;
    } catch (const std::exception& error) {
        engine::log("update {} is put aside: {}", version, error.what());
    }
    search({});
    UpdateFolders::putAside(version);
    // In this order it is no update any more, wherever the clearing away is cut off.
    files.removeFolder(newest + "/success");
    files.remove(newest + manifestFile);
    for (const char* content : {"/res", "/src"}) files.removeFolder(newest + content);
    return false;
}

Folders soundNumberedFolders(const Start& start) {
    engine::guarded("outdated updates", dropOutdated);
    Folders folders;
    const int unused = UpdateFolders::initDownloadPath().file_index;
    for (int index = unused - 1; index >= 1; --index) folders.push_back(numbered(index));
    while (!folders.empty() && !passes(folders, start)) folders.erase(folders.begin());
    return folders;
}

// The new update is tried where it was made: moved in, it leaves nothing to go back to.
Folders soundSingleFolder(const Start& start) {
    const std::string place = QvFileUtilsModule::getDownloadPath(), made = QvFileUtilsModule::getDownloadTempPath();
    const bool waits = files.folderExists(made) && UpdateFolders::checkTempFile(made) && passes({made, place}, start);
    const bool isWhole = !waits || moveIn(made, place);
    engine::guarded("outdated updates", dropOutdated);
    if (isWhole && files.exists(place + manifestFile)) passes({place}, start);
    return isWhole ? Folders{place} : Folders{};
}

}  // namespace

namespace UpdateFolders {

std::string chosenUpdater() { return engine::platform.global("info")["updater"].text("divide"); }

void loadSearchPaths(const Trial& trial) {
    search({});
    const Start start{trial};
    search(isDivided() ? soundNumberedFolders(start) : soundSingleFolder(start));
}

void gameEntered() {
    if (files.remove(note(lostNote))) files.write(note(provedNote), versionIn("project.manifest"));
}

void gameEnded() { files.remove(note(lostNote)); }

void putAside(const std::string& version) {
    files.write(note(asideNote), files.read(note(asideNote)) + inBrackets(version));
    files.write(note(untoldNote), "");
}

bool wasPutAside(std::string_view version) {
    return files.read(note(asideNote)).find(inBrackets(version)) != std::string::npos;
}

bool takeNewsOfPutAside() { return files.remove(note(untoldNote)); }

void clear() {
    files.removeFolder(QvFileUtilsModule::getDownloadPath());
    files.removeFolder(QvFileUtilsModule::getDownloadTempPath());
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
