// Makes an update of all that has changed below res/ since the players built their game, and publishes it for them.
//
// Each update is one package with the whole difference. So a player who skipped some updates needs only the newest.
// What was changed back, or removed again, is gone for everybody.
#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <vector>

#include "FileCheck.h"
#include "app/Game.h"
#include "app/HotUpdater/Manifest.h"
#include "app/HotUpdater/UpdateFiles.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/TemporaryFolder.h"
#include "engine/draw/Decoding.h"
#include "engine/files/Archive.h"
#include "engine/files/Codecs.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"
#include "rules/Edition.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

constexpr const char* lastFile = UpdateFiles::version;  // players learn of an update from this file
const std::string ownManifest = std::string("res/") + UpdateFiles::manifest;
constexpr const char* usage = R"(publish [--root DIR] FOLDER [RELEASE]
  FOLDER    where the server looks for updates: the folder "update" beside its players
  RELEASE   the commit that the players have built, where it is another than for the last update;
            for the first one, the newest that this clone shares with the one it came from
  --root    the project's folder, if it is not the one that this program was built in
)";

std::string inShell(const std::string& word) {
    std::string safe = "'";
    for (const char letter : word) safe += letter == '\'' ? "'\\''" : std::string(1, letter);
    return safe + "'";
}

// Returns the first line that the command prints; empty if it fails.
std::string output(const std::string& command) {
    FILE* pipe = popen(("exec 2>/dev/null; " + command).c_str(), "r");
    if (!pipe) throw std::runtime_error("no shell");
    std::string text;
    for (int byte = std::fgetc(pipe); byte != EOF; byte = std::fgetc(pipe)) text += static_cast<char>(byte);
    if (pclose(pipe) != 0) return "";
    return text.substr(0, text.find('\n'));
}

// ---- what the players have built ----

// Git refuses a clone that belongs to another user. This one can be trusted, as what is published was built from it
// too.
std::string gitIn(const fs::path& root) { return "git -c safe.directory='*' -C " + inShell(root.string()) + " "; }

// Returns the id of a commit; empty if the clone has no such commit.
std::string commitNamed(const std::string& name, const fs::path& root) {
    return output(gitIn(root) + "rev-parse --verify " + inShell(name + "^{commit}"));
}

// Unpacks the res/ of a commit. Does nothing without a commit.
void unpackCommit(const std::string& commit, const fs::path& root, const std::string& into) {
    output(gitIn(root) + "archive " + inShell(commit) + " res | tar -x -C " + inShell(into));
}

struct Release {
    std::string commit;
    TemporaryFolder folder;  // with its res/

    Release(const fs::path& root, const std::string& wanted) {
        const std::string git = gitIn(root);
        const std::string shared = "merge-base HEAD $(" + git + "for-each-ref --format='%(objectname)' refs/remotes)";
        commit = wanted.empty() ? output(git + shared + " || " + git + "rev-parse --verify HEAD")
                                : commitNamed(wanted, root);
        if (commit.empty())
            throw std::runtime_error(commitNamed("HEAD", root).empty()
                                         ? root.string() + " is no clone of the repository"
                                         : "the repository has no commit " + wanted);
        unpackCommit(commit, root, folder.path);
        if (!fs::exists(folder.path + ownManifest))
            throw std::runtime_error(root.string() + " is no clone of the repository: its commit " + commit +
                                     " has no res/");
    }
};

// ---- what is new ----

// Whether an update can't change the file. build.json says where updates come from, and the manifest says which update
// this is.
bool staysAsBuilt(const std::string& name) { return name == "res/build.json" || name == ownManifest; }

std::vector<std::string> changedFiles(const fs::path& root, const fs::path& release) {
    std::vector<std::string> changed;
    for (const auto& entry : fs::recursive_directory_iterator(root / "res")) {
        const std::string name = entry.path().lexically_relative(root).generic_string();
        if (!entry.is_regular_file() || staysAsBuilt(name) || entry.path().filename().string().starts_with('.'))
            continue;
        const auto before = files.readIfThere((release / name).string());
        if (!before || *before != files.read(entry.path().string())) changed.push_back(name);
    }
    std::ranges::sort(changed);
    return changed;
}

// Packs the files of an update. The same files always make the same package.
void pack(const fs::path& root, const std::vector<std::string>& names, const std::string& package) {
    constexpr zip_uint16_t firstDay = 0x21;
    zip_t* archive = zip_open(package.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive) throw std::runtime_error("cannot write " + package);
    const auto date = [&](zip_int64_t index) { zip_file_set_dostime(archive, zip_uint64_t(index), 0, firstDay, 0); };
    date(zip_dir_add(archive, "res", ZIP_FL_ENC_UTF_8));  // the folder exists even if everything was changed back
    for (const auto& name : names) {
        zip_source_t* content = zip_source_file(archive, (root / name).c_str(), 0, -1);
        date(zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8));
    }
    if (zip_close(archive) != 0) throw std::runtime_error("cannot pack: " + std::string(zip_strerror(archive)));
}

bool unpack(const std::string& package, const std::string& into) {
    Unpacking unpacking(package, into);
    while (unpacking.step() == Unpacking::State::going) {
    }
    return unpacking.state() == Unpacking::State::done;
}

// Prepares a file for `git merge-file`. A picture becomes one line. In other files an empty line follows each line,
// since git takes changes in neighbouring lines for a single one.
std::string inLines(const std::string& content) {
    if (content.find('\0') != content.npos) return md5(content);
    std::string apart;
    for (const char letter : content) apart += letter == '\n' ? "\n\n" : std::string(1, letter);
    return apart;
}

// Lists the files in which a change of the last update has been taken back: merging that update into them again would
// change them. A change that was replaced by another one doesn't count as taken back, unless the file is as the players
// have built it.
std::string takenBack(const fs::path& folder, const Value& last, const fs::path& root,
                      const std::vector<std::string>& changed) {
    const TemporaryFolder built, desk;
    unpackCommit(commitNamed(last["release"].text(), root), root, built.path);
    std::string list;
    for (const auto& [package, asset] : last["assets"].map()) {
        const TemporaryFolder updated;
        if (!unpack((folder / package).string(), updated.path)) continue;
        std::string names;
        const std::pair<const char*, fs::path> sides[] = {
            {"now", root}, {"built", built.path}, {"updated", updated.path}};
        for (const auto& name : changedFiles(updated.path, root)) {
            for (const auto& [side, place] : sides)
                files.write(desk.path + side, inLines(files.readIfThere((place / name).string()).value_or("")));
            const std::string now = files.read(desk.path + "now");
            const std::string winner = std::ranges::binary_search(changed, name) ? "--ours" : "--theirs";
            output("cd " + inShell(desk.path) + " && git merge-file " + winner + " now built updated");
            if (files.read(desk.path + "now") != now) names += "  " + name + '\n';
        }
        if (!names.empty()) list += "Taken back, and still in " + package + ":\n" + names;
    }
    return list;
}

// Returns the next version. Its number comes from the clock, since a host may have lost its disk, and with it later
// updates that players already have.
std::string versionAfter(const std::string& version) {
    const auto last = version.rfind('.') + 1;
    const std::int64_t next = std::atoll(version.c_str() + last) + 1, now = std::time(nullptr);
    return version.substr(0, last) + std::to_string(std::max(next, now));
}

// ---- whether a player's game accepts it ----

// Refuses an update in which a text or a placeholder is missing, though the game would go on without it. Unused keys do
// no harm.
void requireSoundTexts(const std::vector<std::string>& complaints) {
    for (const auto& line : complaints)
        if (line.starts_with("language.json") && !line.ends_with("keys that nobody reads"))
            throw std::runtime_error(line);
}

void tryAs(const std::string& edition, const std::string& package, const std::string& manifest,
           const std::string& release, const std::vector<std::string>& names) {
    setenv("QV_COUNTRY", edition.c_str(), 1);
    const TemporaryFolder device;
    Loop loop;
    Game game(loop, {.package = release, .pictures = PICTURES, .writable = device.path});
    const std::string update = UpdateFolders::initDownloadPath().folder;
    if (!unpack(package, update)) throw std::runtime_error("it cannot be unpacked");
    for (const char* name : {UpdateFiles::manifest, UpdateFiles::version}) files.write(update + "/" + name, manifest);

    {
        const LogCapture complaints;
        game.loadModules();
        requireSoundTexts(complaints.lines);
    }
    const std::string refusal = UpdateFolders::takeNewsOfPutAside();
    if (!refusal.empty()) throw std::runtime_error(formatted("{}, edition {}", refusal, edition));
    fileCheck::requireComplete(names);
}

void tryOut(const std::string& package, const std::string& manifest, const std::string& release,
            const std::vector<std::string>& names) {
    const LogCapture quiet;
    for (const Edition& edition : editions) tryAs(std::string(edition.name), package, manifest, release, names);
    files = Files();
}

// ---- laying it out ----

void write(const fs::path& file, const std::string& content) {
    if (!files.write(file.string(), content)) throw std::runtime_error("cannot write " + file.string());
}

// A game that is built from the changed project has all of the update already. With the new version in its manifest, it
// neither asks for the update nor lets it hide later changes.
void raiseOwnVersion(const fs::path& root, const std::string& from, const std::string& to) {
    const fs::path own = root / ownManifest;
    std::string text = files.read(own.string());
    const auto place = text.find('"' + from + '"');
    if (place == text.npos) throw std::runtime_error(ownManifest + " names no version");
    write(own, text.replace(place + 1, from.size(), to));
}

// Writes the update before the files that announce it, so that no player hears of an update that isn't there yet. The
// update before this one is kept for players who are still fetching it. If a full disk stops the writing, nothing has
// been published, and publishing can be tried again.
void layOut(const fs::path& folder, const std::string& name, const std::string& package, const std::string& manifest,
            const Value& before) {
    write(folder / name, files.read(package));
    write(folder / UpdateFiles::manifest, manifest);
    write(folder / lastFile, manifest);
    for (const auto& entry : files.list(folder.string())) {
        const bool isOld = entry.name != name && before["assets"][entry.name].isAbsent();
        if (entry.name.starts_with("update-") && isOld) files.remove((folder / entry.name).string());
    }
}

// Notes the release when there is nothing new to publish. The version stays, so that no player is asked to update.
void noteRelease(const fs::path& folder, Value manifest, const std::string& commit) {
    manifest.map()["release"] = commit;
    for (const char* name : {UpdateFiles::manifest, lastFile}) write(folder / name, toJson(manifest));
    std::cout << "Nothing new to publish. The next update begins at " << commit << '\n';
}

// The server creates the folder "update" when it first starts. Without that folder, no player would hear of the update.
fs::path folderOfUpdates(const fs::path& named) {
    const fs::path folder =
        is_directory(named / "update") ? named / "update" : (named / "").lexically_normal().parent_path();
    if (!fs::is_directory(folder) || folder.filename() != "update")
        throw std::runtime_error("no server looks for updates in " + folder.string());
    return folder;
}

void publish(const fs::path& root, const fs::path& folder, const std::string& wanted) {
    const Value before = fromJson(files.read((folder / lastFile).string())).value_or(Value());
    const Release release(root, wanted.empty() ? before["release"].text() : wanted);
    const auto changed = changedFiles(root, release.folder.path);
    paintedPictures = PICTURES "/res/";
    fileCheck::requireShown(root.string(), release.folder.path, changed);
    fileCheck::requireWhole(root.string(), changed);
    const TemporaryFolder workshop;
    const std::string package = workshop.path + "package.zip";
    pack(root, changed, package);

    const std::string built = versionOf((root / ownManifest).string());
    const std::string offered = before["version"].text(versionOf(release.folder.path + ownManifest));
    const std::string digest = md5OfFile(package);
    const auto isOffered = [&](const auto& asset) { return asset.second["md5"].text() == digest; };
    // If the two versions differ, a backup was restored or the clone is new: players may have a later update, which is
    // now lost.
    if (built == offered) {
        if (std::ranges::any_of(before["assets"].map(), isOffered)) return noteRelease(folder, before, release.commit);
        if (before.isAbsent() && changed.empty())
            throw std::runtime_error("res/ holds nothing new since " + release.commit +
                                     ". If the players have built another commit, name it behind the folder");
    }

    const std::string version = versionAfter(isNewerVersion(built, offered) ? built : offered);
    const std::string name = "update-" + version + ".zip";
    const Value::Map asset{{"md5", digest}, {"bytes", files.size(package)}, {"url", name}, {"order", 1}};
    const std::string manifest =
        toJson(Value::Map{{"version", version}, {"release", release.commit}, {"assets", Value::Map{{name, asset}}}});
    tryOut(package, manifest, release.folder.path, changed);
    const std::string losses = takenBack(folder, before, root, changed);
    raiseOwnVersion(root, built, version);
    layOut(folder, name, package, manifest, before);

    std::cout << "Update " << version << ", " << (files.size(package) + 1023) / 1024 << " KB:\n";
    for (const auto& file : changed) std::cout << "  " << file << '\n';
    if (changed.empty()) std::cout << "  nothing: all is again as the players have built it\n";
    std::cout << losses;
}

}  // namespace

int main(int count, char** arguments) try {
    umask(022);  // the server and its players read what is published
    for (const char* driver : {"SDL_AUDIODRIVER", "SDL_VIDEODRIVER"}) setenv(driver, "dummy", 1);
    std::vector<std::string> words(arguments + 1, arguments + count);
    fs::path root = PROJECT_ROOT;
    if (words.size() > 1 && words[0] == "--root") {
        root = fs::absolute(words[1]);
        words.erase(words.begin(), words.begin() + 2);
    }
    if (words.empty() || words.size() > 2 || words[0].starts_with('-')) {
        std::cerr << usage;
        return 2;
    }
    publish(root, folderOfUpdates(fs::absolute(words[0])), words.size() == 2 ? words[1] : "");
} catch (const std::exception& error) {
    std::cerr << "Nothing is published: " << error.what() << std::endl;
    return 1;
}
