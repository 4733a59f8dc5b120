#include "server/players_file.h"

#include <map>

#include "engine/Strings.h"
#include "server/players.h"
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

// What the games of that day have shown since is no longer true: everybody logs in anew.
void endSessions(const fs::path& file) {
    Database database(file);
    if (!database.run("SELECT 1 FROM sqlite_master WHERE name = 'sessions'").empty())
        database.run("DELETE FROM sessions");
}

// A file that is lost or damaged gives way to the copy, which stays as well.
const fs::path& restored(const fs::path& file) {
    const fs::path copy = beside(file, "yesterday"), next = file.string() + ".new";
    const State state = stateOf(file);
    if (state == State::whole || !exists(copy)) return file;
    fs::copy_file(copy, next, fs::copy_options::overwrite_existing);
    const State before = stateOf(next);
    if (before == State::whole) {
        endSessions(next);
        Database::moveAside(file);
        fs::rename(next, file);
        report(file.string() + " was lost or damaged. All goes on as of " + copy.string());
    }
    fs::remove(next);
    if (before == State::damaged)  // nobody begins anew while there may be something to save
        throw std::runtime_error(file.string() + " is lost or damaged, and " + copy.string() + " is damaged");
    return file;
}

// The tables with records, each a message of its kind.
const struct Shelf {
    std::string table, owner, kind;

    std::string place() const { return " WHERE " + owner + " = ?1 AND " + kind + " = ?2"; }
} shelves[] = {{"players", "id", "'save.Player'"}, {"records", "owner", "kind"}};

bool isWhole(const std::string& kind, const Database::Value& record) {
    const auto message = newMessageOf(kind);
    if (!message) return true;  // another program's
    const auto* blob = std::get_if<Database::Blob>(&record);
    return blob && message->ParseFromString(blob->bytes);
}

}  // namespace

PlayersFile::PlayersFile(const fs::path& file)
    : Database(restored(file)), file(file), copy(beside(file, "yesterday")), isInMemory(!exists(file)) {
    schema::update(*this, [&](int version) {
        if (hasPlayers(*this)) copyTo(beside(file, "version-" + std::to_string(version)));
    });
}

bool PlayersFile::keepCopy(int day) {
    if (isInMemory || !hasPlayers(*this)) return false;
    State before = State::empty;
    try {
        before = stateOf(copy);
    } catch (const Unavailable&) {  // it belongs to somebody else, as a rule, and gives way
    }
    const auto newest = newestIn(*this);
    const auto knowsAll = [&] {
        Database earlier(copy);
        return newestIn(earlier) == newest;
    };
    const bool isKept =
        before == State::whole && !run("SELECT 1 FROM copied WHERE day = ?", {day}).empty() && knowsAll();
    if (!isKept) {
        if (before == State::damaged) moveAside(copy);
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

std::vector<int> PlayersFile::mend() {
    if (isInMemory) return {};
    for (const Row& row : run("SELECT id, name FROM players")) {
        const auto* name = std::get_if<std::string>(&row[1]);
        if (!name || !engine::utf8::isValid(*name)) rename(row[0]);
    }
    struct Damage {
        const Shelf& shelf;
        std::string kind;
        Value left;
    };
    std::map<std::int64_t, std::vector<Damage>> damages;
    for (const Shelf& shelf : shelves) {
        for (Row& row : run("SELECT CAST(" + shelf.owner + " AS INTEGER), CAST(" + shelf.kind +
                            " AS TEXT), record FROM " + shelf.table)) {
            const auto owner = std::get<std::int64_t>(row[0]);
            const auto& kind = std::get<std::string>(row[1]);
            if (isWhole(kind, row[2])) continue;
            report(kind + " of " + std::to_string(owner) + " is damaged");
            damages[owner].push_back({shelf, kind, std::move(row[2])});
        }
    }
    std::vector<int> owners;
    for (const auto& [owner, all] : damages) {
        const bool isPlayer = owner > Players::everybody;
        transaction([&] {
            for (const auto& [shelf, kind, left] : all) {
                const Value before = isPlayer ? Blob{} : recordBefore(shelf.table + shelf.place(), {owner, kind});
                run("INSERT OR REPLACE INTO records VALUES (?, ?, ?)", {owner, "damaged " + kind, left});
                run("UPDATE " + shelf.table + " SET record = ?3" + shelf.place(), {owner, kind, before});
            }
            if (isPlayer) goBack(owner);
        });
        owners.push_back(int(owner));
    }
    for (const Row& row : run("SELECT id FROM players WHERE record = x''"))  // also of a start that was killed then
        owners.push_back(int(std::get<std::int64_t>(row[0])));
    return owners;
}

// What the file keeps of a player beside his name and his accounts.
struct PlayersFile::Owned {
    std::vector<Row> player, records, appointments;
};

PlayersFile::Owned PlayersFile::stateBefore(const Value& player) const try {
    if (!exists(copy)) return {};
    Database before(copy);
    const auto look = [&](const char* statement) { return before.run(statement, {player}); };
    Owned state{look("SELECT 'save.Player', record FROM players WHERE id = ?"),
                look("SELECT CAST(kind AS TEXT), record FROM records WHERE owner = ?"),
                look("SELECT run_at, due, player_id, kind, event, noted FROM calendar WHERE player_id = ?")};
    const auto isDamaged = [](const Row& row) { return !isWhole(std::get<std::string>(row[0]), row[1]); };
    std::erase_if(state.records, isDamaged);
    return state.player.empty() || isDamaged(state.player[0]) ? Owned{} : state;
} catch (const Unavailable&) {
    throw;
} catch (const std::runtime_error& error) {
    report(error.what());
    return {};
}

// To nothing where he is not in the copy and his own record is lost: he begins anew, and what he has paid for comes
// again.
void PlayersFile::goBack(const Value& player) {
    const Owned before = stateBefore(player);
    if (before.player.empty() && run("SELECT 1 FROM players WHERE id = ? AND record = x''", {player}).empty()) return;
    run("DELETE FROM records WHERE owner = ? AND kind NOT GLOB 'damaged *'", {player});
    run("DELETE FROM calendar WHERE player_id = ?", {player});
    for (const Row& row : before.player) run("UPDATE players SET record = ?2 WHERE id = ?1", {player, row[1]});
    for (const Row& row : before.records)
        run("INSERT OR IGNORE INTO records VALUES (?, ?, ?)", {player, row[0], row[1]});
    for (const Row& row : before.appointments) run("INSERT INTO calendar VALUES (NULL, ?, ?, ?, ?, ?, ?)", row);
}

// A name that is no text any more gives way to the one in his record, or to the next one that is free.
void PlayersFile::rename(const Value& player) {
    save::Player known;
    const auto record = run("SELECT record FROM players WHERE id = ?", {player})[0][0];
    if (isWhole(known.GetTypeName(), record)) known.ParseFromString(std::get<Blob>(record).bytes);
    const std::string& former = known.info().name();
    std::string name = former;
    for (int next = 2; name.empty() || !run("SELECT 1 FROM players WHERE name = ?", {name}).empty(); ++next)
        name = former + std::to_string(next);
    run("UPDATE players SET name = ? WHERE id = ?", {name, player});
}

Database::Value PlayersFile::recordBefore(const std::string& place, const Row& key) const try {
    if (exists(copy)) {
        const auto found = Database(copy).run("SELECT record FROM " + place, key);
        if (!found.empty() && isWhole(std::get<std::string>(key[1]), found[0][0])) return found[0][0];
    }
    return Blob{};
} catch (const Unavailable&) {
    throw;
} catch (const std::runtime_error& error) {
    report(error.what());
    return Blob{};
}

void PlayersFile::stay() {
    if (isInMemory) return;
    isAway |= !isComplete();
    if (!isAway) return;
    moveTo(file);
    isAway = false;
    report(file.string() + " or a part of it was taken away, and is written anew");
}
