#include "server/players_file.h"

#include "server/damaged_records.h"
#include "server/report.h"
#include "server/schema.h"

namespace fs = std::filesystem;

namespace {

fs::path beside(const fs::path& file, const std::string& mark) {
    return file.parent_path() / (file.stem().string() + "-" + mark + file.extension().string());
}

fs::path copyOf(const fs::path& file) { return beside(file, "yesterday"); }

bool hasPlayers(Database& database) {
    return !database.run("SELECT 1 FROM sqlite_master WHERE name = 'accounts'").empty() &&
           !database.run("SELECT 1 FROM accounts LIMIT 1").empty();
}

std::int64_t newestIn(Database& database) {
    return std::get<std::int64_t>(database.run("SELECT COALESCE(MAX(id), 0) FROM players")[0][0]);
}

enum class State { empty, damaged, whole };

State stateOf(const fs::path& file) try {
    if (!exists(file)) return State::empty;
    Database database(file);
    if (!hasPlayers(database)) return State::empty;
    // Where no account leads to anybody, something has written over how the tables are made.
    const bool leads =
        !database.run("SELECT name, record FROM accounts JOIN players ON id = player_id LIMIT 1").empty();
    return leads ? State::whole : State::damaged;
} catch (const Database::Unavailable&) {
    throw;
} catch (const std::runtime_error&) {
    return State::damaged;
}

// A copy that can't be read belongs to somebody else, as a rule, and gives way.
State stateOfCopy(const fs::path& copy) try { return stateOf(copy); } catch (const Database::Unavailable&) {
    return State::empty;
}

// What the games of that day have shown since is no longer true: everybody logs in anew.
void endSessions(const fs::path& file) {
    Database database(file);
    if (!database.run("SELECT 1 FROM sqlite_master WHERE name = 'sessions'").empty())
        database.run("DELETE FROM sessions");
}

// A file that is lost or damaged gives way to the copy, which stays as well.
const fs::path& restored(const fs::path& file) {
    const fs::path copy = copyOf(file), next = file.string() + ".new";
    if (stateOf(file) == State::whole || !exists(copy)) return file;
    fs::copy_file(copy, next, fs::copy_options::overwrite_existing);
    if (const State state = stateOf(next); state != State::whole) {
        fs::remove(next);
        if (state == State::empty) return file;
        // Nobody begins anew while there may be something to save.
        throw std::runtime_error(file.string() + " is lost or damaged, and " + copy.string() + " is damaged");
    }
    endSessions(next);
    Database::moveAside(file);
    fs::rename(next, file);
    report(file.string() + " was lost or damaged. All goes on as of " + copy.string());
    return file;
}

}  // namespace

PlayersFile::PlayersFile(const fs::path& file)
    : Database(restored(file)), file(file), copy(copyOf(file)), isInMemory(file == ":memory:") {
    schema::update(*this, [&](int version) {
        if (hasPlayers(*this)) copyTo(beside(file, "version-" + std::to_string(version)));
    });
}

bool PlayersFile::keepCopy(int day) {
    if (isInMemory || !hasPlayers(*this)) return false;
    const std::int64_t newest = newestIn(*this);
    const State state = stateOfCopy(copy);
    const bool isOfThatDay = !run("SELECT 1 FROM copied WHERE day = ?", {day}).empty();
    const auto knowsEverybody = [&] {
        Database earlier(copy);
        return newestIn(earlier) == newest;
    };
    if (state != State::whole || !isOfThatDay || !knowsEverybody()) {
        if (state == State::damaged) moveAside(copy);
        gather();  // or a file that loses its -wal is older than this copy, and takes its place
        copyTo(copy);
        transaction([&] {
            run("DELETE FROM copied");
            run("INSERT INTO copied VALUES (?)", {day});
        });
    }
    copied = {day, newest};
    return true;
}

bool PlayersFile::hasCopied(int day) { return copied.day == day && copied.newest == newestIn(*this); }

std::vector<int> PlayersFile::mend() { return isInMemory ? std::vector<int>() : mendRecords(*this, copy); }

void PlayersFile::rewriteIfDeleted() {
    if (isInMemory) return;
    isDeleted |= !isComplete();
    if (!isDeleted) return;
    writeAnew();
    isDeleted = false;
    report(file.string() + " or a part of it was taken away, and is written anew");
}
