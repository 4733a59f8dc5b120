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
           !database.run("SELECT 1 FROM accounts LIMIT 1").empty();
}

enum class State { empty, damaged, whole };  // from bad to good

State stateOf(const fs::path& file) try {
    if (!exists(file)) return State::empty;
    Database database(file);
    return hasPlayers(database) ? State::whole : State::empty;
} catch (const Database::Damaged&) {
    return State::damaged;
}

// A file that is lost or damaged gives way to the copy, which stays as well.
const fs::path& restored(const fs::path& file) {
    const fs::path copy = beside(file, "yesterday"), next = file.string() + ".new";
    const State state = stateOf(file);
    if (state == State::whole || !exists(copy)) return file;
    fs::copy_file(copy, next, fs::copy_options::overwrite_existing);
    const State before = stateOf(next);
    if (before == State::whole) {
        Database::moveAside(file);
        fs::rename(next, file);
        report(file.string() + " was lost or damaged. All goes on as of " + copy.string());
    }
    fs::remove(next);
    if (state == State::empty && before == State::damaged)  // nobody begins anew while there may be something to save
        throw std::runtime_error(file.string() + " is lost, and " + copy.string() + " is damaged");
    return file;
}

// The database itself can't see that something has written over a player. He alone goes back to the day before. A copy
// that can't be read now may be later, so it must not give way meanwhile.
void mend(Database& database, const fs::path& copy) {
    for (const auto& row : database.run("SELECT id, record FROM players")) {
        const auto* record = std::get_if<Database::Blob>(&row[1]);
        if (record && save::Player().ParseFromString(record->bytes)) continue;
        report("player " + std::to_string(std::get<std::int64_t>(row[0])) + " is damaged");
        if (!exists(copy)) continue;
        try {
            const auto earlier = Database(copy).run("SELECT record FROM players WHERE id = ?", {row[0]});
            if (!earlier.empty()) database.run("UPDATE players SET record = ? WHERE id = ?", {earlier[0][0], row[0]});
        } catch (const Database::Unavailable&) {
            throw;
        } catch (const std::runtime_error& error) {
            report(error.what());
        }
    }
}

}  // namespace

PlayersFile::PlayersFile(const fs::path& file) : Database(restored(file)), file(file), isInMemory(!exists(file)) {
    schema::update(*this, [&](int version) {
        if (hasPlayers(*this)) copyTo(beside(file, "version-" + std::to_string(version)));
    });
    try {
        mend(*this, beside(file, "yesterday"));
    } catch (const Unavailable& error) {
        report(error.what());
    }
}

bool PlayersFile::keepCopy(int day) {
    if (isInMemory || !hasPlayers(*this)) return false;
    if (!run("SELECT 1 FROM copied WHERE day = ?", {day}).empty()) return true;
    mend(*this, beside(file, "yesterday"));
    copyTo(beside(file, "yesterday"));
    transaction([&] {
        run("DELETE FROM copied");
        run("INSERT INTO copied VALUES (?)", {day});
    });
    return true;
}

void PlayersFile::stay() {
    isAway |= !exists(file);
    if (isInMemory || !isAway) return;
    moveTo(file);
    isAway = false;
    report(file.string() + " was taken away, and is written anew");
}
