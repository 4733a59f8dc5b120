#include "app/HotUpdater/UpdateFolders.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/UpdateCheck.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/public/QvFileUtils.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "engine/scene/Guard.h"

namespace fs = std::filesystem;
using engine::files;
using UpdateFolders::numbered;

namespace {

constexpr bool Break_Point_Key = true;  // interrupted downloads are resumed

std::string manifestIn(const std::string& folder) { return folder + "/" + UpdateFiles::manifest; }

std::optional<Manifest> readManifest(const std::string& folder) {
    return Manifest::parse(files.read(manifestIn(folder)));
}

bool isFinished(const std::string& folder) {
    return files.folderExists(folder + "/" + UpdateFiles::success) || UpdateFolders::checkTempFile(folder);
}

// Moves an update from one folder into another. If this is interrupted, it goes on at the next start, before any of the
// files is read. False if old and new files may be mixed now.
bool moveIn(const std::string& from, const std::string& to) {
    QvFileUtilsModule moves;
    bool done = true;
    for (const std::string content : UpdateFiles::content)
        moves.renameTempFiles(to + "/" + content, from + "/" + content);
    for (const auto& folder : moves.directory_Array) {
        files.remove(folder);  // a file of that name, from an older update
        done = files.createFolder(folder) && done;
    }
    for (const auto& [source, target] : moves.renameFile_Array) {
        files.removeFolder(target);
        files.createFolder(target.substr(0, target.rfind('/')));
        done = files.rename(source, target) && done;
    }
    done = done && files.rename(manifestIn(from), manifestIn(to));
    if (done) files.removeFolder(from);
    return done;
}

// Deletes updates for an older build: they would hide what the new build ships.
void dropOutdated(const std::string& manifest) {
    engine::guarded("outdated updates", [&] { QvFileUtilsModule().deleteOldFiles(manifest); });
}

void removeContent(const std::string& folder) {
    for (const char* content : UpdateFiles::content) files.removeFolder(folder + "/" + content);
}

// Removes an update. Because of the order, the folder never counts as an update with files missing, wherever this is
// interrupted.
void clearAway(const std::string& folder) {
    files.removeFolder(folder + "/" + UpdateFiles::success);
    files.remove(manifestIn(folder));
    files.remove(folder + "/" + UpdateFiles::fetchedManifest);
    removeContent(folder);
    files.removeFolder(folder + "/" + UpdateFiles::unpacked);
}

// ---- updates on trial ----

// Returns the path of a note: a file beside the updates, which is deleted with them.
std::string note(const char* name) { return QvFileUtilsModule::getDownloadPath() + "/" + name; }
constexpr const char* provedNote = "proved";    // the newest version with which the game was entered
constexpr const char* asideNote = "put_aside";  // the versions that were put aside
constexpr const char* untoldNote = "untold";    // what takeNewsOfPutAside() tells
constexpr const char* lostNote = "lost";        // the version of each start that neither entered the game nor ended
constexpr const char* tablesNote = "tables";    // the server's tables when the last update gave way to them
constexpr int mostLost = 2;

bool isDownloaded(const std::string& folder) { return folder.starts_with(QvFileUtilsModule::getDownloadPath()); }

// The game's own "res/".
std::string shippedFolder() {
    const auto paths = files.searchPaths();
    const auto found = std::ranges::find_if(
        paths, [](const auto& path) { return !isDownloaded(path) && files.exists(path + UpdateFiles::manifest); });
    return found == paths.end() ? "" : *found;
}

// Returns the name of a version in the notes. It includes the build that tried the version, as the time when the
// program or the newest table was written. A newer build may bring nothing but a table.
std::string named(std::string_view version) {
    std::error_code unknown;
    auto newest = fs::last_write_time("/proc/self/exe", unknown);
    fs::recursive_directory_iterator table(shippedFolder() + "data", unknown);
    for (; table != fs::recursive_directory_iterator(); table.increment(unknown))
        newest = std::max(newest, table->last_write_time(unknown));
    return engine::formatted("[{} {}]", version, newest.time_since_epoch().count());
}

// Update folders, the newest first. search() makes the game look there first, and then in what it ships with.
using Folders = std::vector<std::string>;
void search(const Folders& folders) {
    std::vector<std::string> order;
    for (const auto& folder : folders) {
        for (const char* below : {"/", "/res/", "/res/layouts/"}) order.push_back(folder + below);
    }
    for (const auto& path : files.searchPaths()) {
        if (!isDownloaded(path)) order.push_back(path);
    }
    files.setSearchPaths(order);
}

struct Start {
    const UpdateFolders::Trial& trial;
    const std::string lost = files.read(note(lostNote));  // what was noted by the starts before this one

    void requireSurvived(const std::string& version) const {
        const std::string name = named(version);
        int count = 0;
        for (auto at = lost.find(name); at != lost.npos; at = lost.find(name, at + 1)) ++count;
        if (count >= mostLost) throw std::runtime_error("the game never came back from it");
        files.write(note(lostNote), lost + name);
    }
};

// Whether the update in the first of the folders may stay. If not, it is put aside and removed.
bool passes(const Folders& folders, const Start& start) {
    const std::string& newest = folders.front();
    const std::string version = versionOf(manifestIn(newest));
    if (named(version) == files.read(note(provedNote))) return true;
    try {
        start.requireSurvived(version);
        requireFitting(folders, shippedFolder());
        search(folders);
        start.trial();
        search({});
        return true;
    } catch (const std::exception& error) {
        search({});
        UpdateFolders::putAside(version, error.what());
    }
    clearAway(newest);
    return false;
}

// Whether the newer update still lists a package of the older one. If not, it replaces the older update: what only that
// one had brought was withdrawn.
bool buildsOn(const std::string& newer, const std::string& older) {
    const auto now = readManifest(newer), before = readManifest(older);
    return now && before && now->sharesPackageWith(*before);
}

Folders soundNumberedFolders(const Start& start) {
    dropOutdated(manifestIn(QvFileUtilsModule::getDownloadPath()));  // from a build that kept all updates there
    dropOutdated(UpdateFolders::initDownloadPath().manifest);
    for (int index = UpdateFolders::initDownloadPath().file_index - 1; index >= 1; --index) {
        Folders folders{numbered(index)};
        for (int older = index - 1; older >= 1; --older) {
            if (buildsOn(folders.front(), numbered(older))) folders.push_back(numbered(older));
        }
        if (passes(folders, start)) return folders;
    }
    return {};
}

// Removes the old update. The manifest goes last: without it, what lies here is taken for a part of the update that is
// being moved in.
void withdraw(const std::string& place) {
    removeContent(place);
    files.remove(manifestIn(place));
}

// The new update is tried in the folder where it was made: once it is moved in, there is nothing left to go back to.
Folders soundSingleFolder(const Start& start) {
    const std::string place = QvFileUtilsModule::getDownloadPath(), made = QvFileUtilsModule::getDownloadTempPath();
    const bool waits = files.folderExists(made) && UpdateFolders::checkTempFile(made);
    const bool replaces = waits && files.exists(manifestIn(place)) && !buildsOn(made, place);
    bool isWhole = true;
    if (waits && passes(replaces ? Folders{made} : Folders{made, place}, start)) {
        if (replaces) withdraw(place);
        isWhole = moveIn(made, place);
    }
    dropOutdated(manifestIn(place));
    const bool isThere = isWhole && files.exists(manifestIn(place)) && passes({place}, start);
    return isThere ? Folders{place} : Folders{};
}

}  // namespace

namespace UpdateFolders {

std::string chosenUpdater() {
    const std::string chosen = engine::platform.global("info")["updater"].text("divide");
    for (const char* known : {"divide", "single", "package"})
        if (chosen == known) return known;
    engine::log("build.json: there is no updater {}; taking divide", chosen);
    return "divide";
}

void loadSearchPaths(const Trial& trial) {
    search({});
    const Start start{trial};
    search(chosenUpdater() == "divide" ? soundNumberedFolders(start) : soundSingleFolder(start));
}

void gameEntered() {
    if (files.remove(note(lostNote))) files.write(note(provedNote), named(versionOf(UpdateFiles::manifest)));
}

void gameEnded() { files.remove(note(lostNote)); }

void putAside(const std::string& version, const std::string& why) {
    const std::string news = engine::formatted("update {} is put aside: {}", version, why);
    engine::log("{}", news);
    files.write(note(asideNote), files.read(note(asideNote)) + named(version));
    files.write(note(untoldNote), news);
}

bool wasPutAside(std::string_view version) {
    return files.read(note(asideNote)).find(named(version)) != std::string::npos;
}

std::string takeNewsOfPutAside() {
    const std::string news = files.read(note(untoldNote));
    files.remove(note(untoldNote));
    return news;
}

bool giveWayTo(const std::string& serverTables) {
    const bool isUpdated = isDownloaded(files.fullPath(UpdateFiles::manifest));
    const std::string version = versionOf(UpdateFiles::manifest), before = files.read(note(tablesNote));
    if (!isUpdated && (before.empty() || before == serverTables)) return false;
    clear();
    if (!isUpdated) return true;
    putAside(version, "the server sells by other tables");
    return files.write(note(tablesNote), serverTables);
}

void clear() {
    const QvFileUtilsModule utils;
    utils.removeDownloadTemp();
    utils.deleteDirAndWriteQvFile();
}

std::string numbered(int file_index) {
    return QvFileUtilsModule::getDownloadPath() + "/CT" + std::to_string(file_index);
}

Choice initDownloadPath() {
    Choice choice;
    while (files.folderExists(numbered(choice.file_index)) && isFinished(numbered(choice.file_index))) {
        const std::string folder = numbered(choice.file_index);
        if (readManifest(folder)) choice.manifest = manifestIn(folder);
        ++choice.file_index;
    }
    choice.folder = numbered(choice.file_index);
    files.createFolder(choice.folder);
    if (choice.manifest.empty()) choice.manifest = files.fullPath(UpdateFiles::manifest);
    return choice;
}

bool checkTempFile(const std::string& path) {
    const bool looksFinished =
        files.exists(manifestIn(path)) && !files.exists(path + "/" + UpdateFiles::fetchedManifest);
    const bool hasContent = UpdateFiles::hasContent(path);
    bool interrupted = false;
    for (const auto& entry : files.list(path)) {
        if (entry.folder || !UpdateFiles::isLeftover(entry.name)) continue;
        interrupted = true;
        if (hasContent || !Break_Point_Key) files.remove(path + "/" + entry.name);
    }
    if (looksFinished && !interrupted) {
        const std::string version = versionOf(manifestIn(path));
        if (!version.empty() && version == versionOf(path + "/" + UpdateFiles::version))
            return files.createFolder(path + "/" + UpdateFiles::success);
    }
    clearAway(path);
    return false;
}

}  // namespace UpdateFolders
