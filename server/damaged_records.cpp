#include "server/damaged_records.h"

#include <map>

#include "engine/Strings.h"
#include "server/database.h"
#include "server/players.h"
#include "server/report.h"
#include "server/save.pb.h"

namespace fs = std::filesystem;
using Blob = Database::Blob;
using Row = Database::Row;
using Value = Database::Value;

namespace {

// The tables with records, each a message of its kind.
const struct Shelf {
    std::string table, owner, kind;

    std::string place() const { return " WHERE " + owner + " = ?1 AND " + kind + " = ?2"; }
} shelves[] = {{"players", "id", "'save.Player'"}, {"records", "owner", "kind"}};

struct Damage {
    const Shelf& shelf;
    std::string kind;
    Value left;
};

bool isWhole(const std::string& kind, const Value& record) {
    const auto message = newMessageOf(kind);
    if (!message) return true;  // another program's
    const auto* blob = std::get_if<Blob>(&record);
    return blob && message->ParseFromString(blob->bytes);
}

// By owner.
std::map<std::int64_t, std::vector<Damage>> findDamages(Database& players) {
    std::map<std::int64_t, std::vector<Damage>> damages;
    for (const Shelf& shelf : shelves) {
        for (Row& row : players.run("SELECT CAST(" + shelf.owner + " AS INTEGER), CAST(" + shelf.kind +
                                    " AS TEXT), record FROM " + shelf.table)) {
            const auto owner = std::get<std::int64_t>(row[0]);
            const auto& kind = std::get<std::string>(row[1]);
            if (isWhole(kind, row[2])) continue;
            report(kind + " of " + std::to_string(owner) + " is damaged");
            damages[owner].push_back({shelf, kind, std::move(row[2])});
        }
    }
    return damages;
}

void replace(Database& players, std::int64_t owner, const Damage& damage, const Value& record) {
    players.run("INSERT OR REPLACE INTO records VALUES (?, ?, ?)", {owner, "damaged " + damage.kind, damage.left});
    players.run("UPDATE " + damage.shelf.table + " SET record = ?3" + damage.shelf.place(),
                {owner, damage.kind, record});
}

// What is found in the copy: nothing where there is none, or where it can't be read either.
template <class Find>
std::invoke_result_t<Find, Database&> lookUp(const fs::path& copy, Find find) try {
    if (!exists(copy)) return {};
    Database before(copy);
    return find(before);
} catch (const Database::Unavailable&) {
    throw;
} catch (const std::runtime_error& error) {
    report(error.what());
    return {};
}

Value recordBefore(const fs::path& copy, std::int64_t owner, const Damage& damage) {
    const auto found = lookUp(copy, [&](Database& before) {
        return before.run("SELECT record FROM " + damage.shelf.table + damage.shelf.place(), {owner, damage.kind});
    });
    return !found.empty() && isWhole(damage.kind, found[0][0]) ? found[0][0] : Blob{};
}

// What is kept of a player beside his name and his accounts.
struct Owned {
    std::vector<Row> player, records, appointments;
};

Owned stateBefore(const fs::path& copy, std::int64_t player) {
    Owned state = lookUp(copy, [&](Database& before) {
        const auto look = [&](const char* statement) { return before.run(statement, {player}); };
        return Owned{look("SELECT 'save.Player', record FROM players WHERE id = ?"),
                     look("SELECT CAST(kind AS TEXT), record FROM records WHERE owner = ?"),
                     look("SELECT run_at, due, player_id, kind, event, noted FROM calendar WHERE player_id = ?")};
    });
    const auto isDamaged = [](const Row& row) { return !isWhole(std::get<std::string>(row[0]), row[1]); };
    std::erase_if(state.records, isDamaged);
    return state.player.empty() || isDamaged(state.player[0]) ? Owned{} : state;
}

// To nothing where he is not in the copy and his own record is lost: he begins anew, and what he has paid for comes
// again.
void goBack(Database& players, const fs::path& copy, std::int64_t player) {
    const Owned before = stateBefore(copy, player);
    if (before.player.empty() && players.run("SELECT 1 FROM players WHERE id = ? AND record = x''", {player}).empty())
        return;
    players.run("DELETE FROM records WHERE owner = ? AND kind NOT GLOB 'damaged *'", {player});
    players.run("DELETE FROM calendar WHERE player_id = ?", {player});
    for (const Row& row : before.player) players.run("UPDATE players SET record = ?2 WHERE id = ?1", {player, row[1]});
    for (const Row& row : before.records)
        players.run("INSERT OR IGNORE INTO records VALUES (?, ?, ?)", {player, row[0], row[1]});
    for (const Row& row : before.appointments) players.run("INSERT INTO calendar VALUES (NULL, ?, ?, ?, ?, ?, ?)", row);
}

// A name that is no text any more gives way to the one in his record, or to the next one that is free.
void rename(Database& players, const Value& player) {
    save::Player known;
    const auto record = players.run("SELECT record FROM players WHERE id = ?", {player})[0][0];
    if (isWhole(known.GetTypeName(), record)) known.ParseFromString(std::get<Blob>(record).bytes);
    const std::string& former = known.info().name();
    std::string name = former;
    for (int next = 2; name.empty() || !players.run("SELECT 1 FROM players WHERE name = ?", {name}).empty(); ++next)
        name = former + std::to_string(next);
    players.run("UPDATE players SET name = ? WHERE id = ?", {name, player});
}

void mendNames(Database& players) {
    for (const Row& row : players.run("SELECT id, name FROM players")) {
        const auto* name = std::get_if<std::string>(&row[1]);
        if (!name || !engine::utf8::isValid(*name)) rename(players, row[0]);
    }
}

}  // namespace

std::vector<int> mendRecords(Database& players, const fs::path& copy) {
    mendNames(players);
    std::vector<int> changed;
    for (const auto& [owner, damages] : findDamages(players)) {
        const bool isPlayer = owner > Players::everybody;
        players.transaction([&] {
            for (const Damage& damage : damages)
                replace(players, owner, damage, isPlayer ? Blob{} : recordBefore(copy, owner, damage));
            if (isPlayer) goBack(players, copy, owner);
        });
        if (owner != Players::everybody) changed.push_back(int(std::abs(owner)));  // -ID has what lasts for a session
    }
    for (const Row& row : players.run("SELECT id FROM players WHERE record = x''"))  // also of a start that was killed
        changed.push_back(int(std::get<std::int64_t>(row[0])));
    return changed;
}
