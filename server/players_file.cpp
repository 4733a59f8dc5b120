#include "server/players_file.h"

#include "engine/Strings.h"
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
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(kind);
    if (!type) return true;  // another program's
    const std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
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
    if (before == State::whole && !run("SELECT 1 FROM copied WHERE day = ?", {day}).empty()) return true;
    if (before == State::damaged) moveAside(copy);
    copyTo(copy);
    transaction([&] {
        run("DELETE FROM copied");
        run("INSERT INTO copied VALUES (?)", {day});
    });
    return true;
}

std::vector<int> PlayersFile::mend() {
    std::vector<int> owners;
    if (isInMemory) return owners;
    for (const Row& row : run("SELECT id, name FROM players")) {
        const auto* name = std::get_if<std::string>(&row[1]);
        if (!name || !engine::utf8::isValid(*name)) rename(row[0]);
    }
    for (const Shelf& shelf : shelves) {
        for (const Row& row : run("SELECT CAST(" + shelf.owner + " AS INTEGER), CAST(" + shelf.kind +
                                  " AS TEXT), record FROM " + shelf.table)) {
            const auto owner = std::get<std::int64_t>(row[0]);
            const auto& kind = std::get<std::string>(row[1]);
            if (isWhole(kind, row[2])) continue;
            report(kind + " of " + std::to_string(owner) + " is damaged");
            const Value before = recordBefore(shelf.table + shelf.place(), {row[0], kind});
            transaction([&] {
                run("INSERT OR REPLACE INTO records VALUES (?, ?, ?)", {row[0], "damaged " + kind, row[2]});
                run("UPDATE " + shelf.table + " SET record = ?3" + shelf.place(), {row[0], kind, before});
            });
            owners.push_back(int(owner));
        }
    }
    for (const Row& row : run("SELECT id FROM players WHERE record = x''"))  // also of a start that was killed then
        owners.push_back(int(std::get<std::int64_t>(row[0])));
    return owners;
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
    isAway |= !exists(file);
    if (isInMemory || !isAway) return;
    moveTo(file);
    isAway = false;
    report(file.string() + " was taken away, and is written anew");
}
