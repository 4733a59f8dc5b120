#include "server/players_file.h"

#include "server/report.h"
#include "server/save.pb.h"
#include "server/schema.h"

namespace fs = std::filesystem;

namespace {

fs::path beside(const fs::path& file, const std::string& mark) {
    return file.parent_path() / (file.stem().string() + "-" + mark + file.extension().string());
}

bool hasPlayers(Database& database) {
    return !database.run("SELECT 1 FROM sqlite_master WHERE name = 'accounts'").empty() &&
           !database.run("SELECT 1 FROM accounts").empty();
}

// What the database itself can't see: that something has written over a player.
void requireReadable(Database& database) {
    for (const auto& row : database.run("SELECT id, record FROM players")) {
        if (!save::Player().ParseFromString(std::get<Database::Blob>(row[1]).bytes))
            throw std::runtime_error("player " + std::to_string(std::get<std::int64_t>(row[0])) + " cannot be read");
    }
}

enum class State { empty, damaged, withLosses, whole };  // from bad to good

State stateOf(const fs::path& file) {
    if (!exists(file)) return State::empty;
    try {
        Database database(file);
        if (!hasPlayers(database)) return State::empty;
        try {
            requireReadable(database);
        } catch (const std::runtime_error&) {
            return State::withLosses;
        }
        return State::whole;
    } catch (const Database::Damaged&) {
        return State::damaged;
    }
}

// A file that is lost or damaged gives way to the copy, which stays as well.
const fs::path& restored(const fs::path& file) {
    const fs::path copy = beside(file, "yesterday"), next = file.string() + ".new";
    const State state = stateOf(file);
    if (state == State::whole || !exists(copy)) return file;
    fs::copy_file(copy, next, fs::copy_options::overwrite_existing);
    const State before = stateOf(next);
    if (before > state && before != State::damaged) {
        Database::moveAside(file);
        fs::rename(next, file);
        report(file.string() + " was lost or damaged. All goes on as of " + copy.string());
    }
    fs::remove(next);
    if (before > state && before == State::damaged)  // nobody begins anew while there may be something to save
        throw std::runtime_error(file.string() + " is lost, and " + copy.string() + " is damaged");
    return file;
}

}  // namespace

PlayersFile::PlayersFile(const fs::path& file) : Database(restored(file)), file(file), isInMemory(!exists(file)) {
    schema::update(*this, [&](int version) {
        if (hasPlayers(*this)) copyTo(beside(file, "version-" + std::to_string(version)));
    });
}

bool PlayersFile::keepCopy(int day) {
    if (isInMemory || !hasPlayers(*this)) return false;
    if (!run("SELECT 1 FROM copied WHERE day = ?", {day}).empty()) return true;
    requireReadable(*this);
    copyTo(beside(file, "yesterday"));
    transaction([&] {
        run("DELETE FROM copied");
        run("INSERT INTO copied VALUES (?)", {day});
    });
    return true;
}

void PlayersFile::stay() {
    if (isInMemory || exists(file)) return;
    moveTo(file);
    report(file.string() + " was taken away, and is written anew");
}
