#include "server/players_file.h"

#include <sys/file.h>

#include <algorithm>
#include <ranges>

#include "server/files.h"
#include "server/report.h"
#include "server/schema.h"
#include "server/secrets.h"

namespace fs = std::filesystem;

namespace {

constexpr std::size_t muchChanged = 8 << 20;  // bytes
constexpr auto copyAfter = std::chrono::hours(24);
constexpr auto retryAfter = std::chrono::seconds(10);

// Earlier versions kept the players in a database file, with a copy from the day before.
constexpr const char* earlierFiles[] = {"players.db", "players-yesterday.db"};

// The line with which each entry of a file begins; the entry's bytes follow. The first entry is a copy of the whole
// database, the others are the changes since.
std::string headOf(std::int64_t number, std::string_view bytes) {
    const std::string count = std::to_string(number);
    return count + ' ' + std::to_string(bytes.size()) + ' ' + hexOf(digestOf(count + digestOf(bytes))) + '\n';
}

// What can be read of a file: its entries, up to the change `number`. `isWhole`: the file holds nothing else.
// `isRefused`: the rest can't be read, as the disk fails or the file belongs to another user.
struct Content {
    std::int64_t number = 0;
    bool isWhole = false, isRefused = false;
    std::vector<std::string> entries;
    auto operator<=>(const Content&) const = default;
};

Content read(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::error_code missing;
    const std::uintmax_t size = fs::file_size(file, missing);
    Content content;
    std::string head;
    while (std::getline(stream, head)) {
        std::int64_t number = 0;
        std::size_t length = 0;
        std::istringstream(head) >> number >> length;
        std::string entry(length <= size ? length : 0, '\0');
        stream.read(entry.data(), std::ssize(entry));
        const bool follows = content.number == 0 || number == content.number + 1;
        if (!stream || !follows || head + '\n' != headOf(number, entry)) break;
        content.entries.push_back(std::move(entry));
        content.number = number;
    }
    content.isWhole = content.number && stream.eof() && head.empty();
    content.isRefused = stream.bad() || (!stream.is_open() && exists(file));
    return content;
}

// Replaces the file, but only once all of the new one is on the disk.
void replace(const fs::path& file, const std::string& head, const std::string& content) {
    const fs::path next = file.string() + ".new";
    std::ofstream stream(next, std::ios::binary);
    stream << head << content;
    stream.close();
    std::error_code error;
    if (stream && settleOnDisk(next)) {
        fs::rename(next, file, error);
        if (!error && settleOnDisk(file.parent_path())) return;
    }
    fs::remove(next, error);
    throw Database::Unavailable(file.string() + ": the disk does not take it");
}

bool takeOver(Database& players, const fs::path& file) try {
    if (!exists(file)) return false;
    Database earlier(file);
    earlier.run("BEGIN");
    earlier.run("REINDEX");  // perhaps only an index is damaged
    earlier.run("COMMIT");
    earlier.run("SELECT 1 FROM accounts LIMIT 1");
    if (std::get<std::string>(earlier.run("PRAGMA integrity_check(1)")[0][0]) != "ok") return false;
    players.load(earlier.copy());
    report("All goes on as it was in " + file.string());
    return true;
} catch (const Database::Unavailable&) {
    throw;
} catch (const std::runtime_error& error) {
    report(error.what());
    return false;
}

}  // namespace

PlayersFile::Mark PlayersFile::Twin::found() const {
    std::error_code missing;
    return {fs::file_size(file, missing), fs::last_write_time(file, missing)};
}

PlayersFile::PlayersFile(const fs::path& folder)
    : folder(folder),
      lock((fs::create_directories(folder), opendir(folder.c_str())), closedir),
      twins{{{folder / "players.save"}, {folder / "players-twin.save"}}} {
    if (!lock || flock(dirfd(lock.get()), LOCK_EX | LOCK_NB) != 0)
        throw std::runtime_error(folder.string() + " is in use by another server, or cannot be read");
    takeUp();
    schema::update(*this, [&](int version) {
        replace(folder / ("players-version-" + std::to_string(version) + ".db"), "", copy());
    });
    writeAnew();
    for (const char* name : earlierFiles) {
        std::error_code missing;
        fs::rename(folder / name, (folder / name).string() + ".old", missing);
    }
}

void PlayersFile::takeUp() {
    Content found[] = {read(twins[0].file), read(twins[1].file)}, &best = *std::ranges::max_element(found);
    if (!best.isWhole && (found[0].isRefused || found[1].isRefused))
        throw Unavailable(twins[0].file.string() +
                          " or its twin can't be read to the end: the disk fails, or it needs the owner of the folder");
    if (best.number == 0) {
        const bool hasFiles = exists(twins[0].file) || exists(twins[1].file);
        const auto isThere = [&](const char* name) { return exists(folder / name); };
        const auto isTaken = [&](const char* name) { return takeOver(*this, folder / name); };
        if (!hasFiles && std::ranges::any_of(earlierFiles, isTaken)) return;
        // A server that has run in this folder has left a file with its ports there (server/main.cpp).
        if (hasFiles || std::ranges::any_of(earlierFiles, isThere) || isThere("ports"))
            throw std::runtime_error(
                "all that the players had in " + folder.string() +
                " is lost or damaged. Bring back a package of the folder; to begin anew, empty it");
        return;
    }
    load(std::move(best.entries[0]));
    for (const std::string& changes : best.entries | std::views::drop(1)) apply(changes);
    number = best.number;
    if (best.isWhole) return;
    for (const Twin& twin : twins) {
        if (exists(twin.file))
            fs::copy_file(twin.file, twin.file.string() + ".damaged", fs::copy_options::overwrite_existing);
    }
    report("neither " + twins[0].file.string() + " nor " + twins[1].file.string() +
           " is whole. All goes on from where they end; what is left of them stays as *.damaged");
}

void PlayersFile::transaction(const std::function<void()>& work) {
    keep();
    lasts = false;
    atomically([&] {
        if (const std::string changes = changesOf(work); !changes.empty()) append(changes);
    });
}

void PlayersFile::append(const std::string& changes) {
    const std::string entry = headOf(number + 1, changes) + changes;
    std::vector<Twin*> untouched;  // only one if keep() couldn't rewrite the other yet
    for (Twin& twin : twins)
        if (twin.isUntouched()) untouched.push_back(&twin);
    const bool isTaken = std::ranges::all_of(untouched, [&](const Twin* twin) {
        std::ofstream stream(twin->file, std::ios::binary | std::ios::app);
        stream << entry;
        stream.close();
        return stream && (!lasts || settleOnDisk(twin->file));
    });
    if (untouched.empty() || !isTaken) {
        for (Twin* twin : untouched) {
            std::error_code error;
            fs::resize_file(twin->file, twin->left.size, error);
            if (!error) twin->left.changed = twin->found().changed;
        }
        copiedAt = Clock::now() - copyAfter;  // makes keep() rewrite both, as perhaps only one refuses changes
        throw Unavailable(twins[0].file.string() + ": the disk does not take it");
    }
    for (Twin* twin : untouched) twin->left = {twin->left.size + entry.size(), twin->found().changed};
    ++number;
}

void PlayersFile::keep() try {
    const bool isTouched = !std::ranges::all_of(twins, &Twin::isUntouched);
    const bool isDue = twins[0].left.size > 2 * copied + muchChanged || Clock::now() - copiedAt >= copyAfter;
    if ((!isTouched && !isDue) || Clock::now() < nextTry) return;
    writeAnew();
    if (isTouched) report("somebody has touched " + twins[0].file.string() + " or its twin, and both are written anew");
} catch (const Unavailable& error) {
    nextTry = Clock::now() + retryAfter;
    report(error.what());
}

void PlayersFile::writeAnew() {
    const std::string all = copy(), head = headOf(number, all);
    for (Twin& twin : twins) {
        replace(twin.file, head, all);
        twin.left = {head.size() + all.size(), twin.found().changed};
    }
    copied = all.size();
    copiedAt = Clock::now();
}
