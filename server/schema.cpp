#include "server/schema.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "server/database.h"

namespace {

constexpr const char* sessions =
    "CREATE TABLE sessions (player_id INTEGER PRIMARY KEY, key BLOB NOT NULL, tables TEXT, sent INTEGER, "
    "received INTEGER, seen_at INTEGER)";

// Each step leads from one version to the next. Never change one, as there are files of every version. Every table
// needs a primary key, and a row in which that is NULL is lost: Database::changesOf() leaves it out.
const std::vector<std::vector<std::string>> steps = {
    {
        "CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT NOT NULL UNIQUE, record BLOB NOT NULL)",
        "CREATE TABLE accounts ("
        "server_id INTEGER, platform INTEGER, user_id TEXT, machine_info TEXT NOT NULL, player_id INTEGER NOT NULL, "
        "PRIMARY KEY (server_id, platform, user_id)) WITHOUT ROWID",
    },
    {
        "CREATE TABLE records (owner INTEGER, kind TEXT, record BLOB NOT NULL, PRIMARY KEY (owner, kind))",
        // These records were once part of the player, with the same field numbers.
        "INSERT INTO records SELECT id, column1, record FROM players, "
        "(VALUES ('save.Missions'), ('save.Shops'), ('save.Mailbox'), ('save.GiftCodes'))",
        "CREATE TABLE calendar (id INTEGER PRIMARY KEY AUTOINCREMENT, run_at INTEGER NOT NULL, "
        "due INTEGER NOT NULL, player_id INTEGER NOT NULL, kind TEXT NOT NULL, event BLOB NOT NULL)",
        "CREATE INDEX calendar_by_time ON calendar (run_at)",
    },
    {
        "CREATE TABLE tokens ("
        "platform INTEGER, user_id TEXT, digest BLOB NOT NULL, PRIMARY KEY (platform, user_id)) WITHOUT ROWID",
    },
    {
        // A guest's account is 'open', 'noted' for a device that has yet to take the restaurant over, or 'closed' since
        // the restaurant has moved.
        "ALTER TABLE accounts ADD COLUMN way TEXT NOT NULL DEFAULT 'open'",
        "CREATE TABLE proofs ("
        "platform INTEGER, user_id TEXT, device BLOB, token BLOB, PRIMARY KEY (platform, user_id, device)) "
        "WITHOUT ROWID",
        // Accounts used to have one digest: of their first token or, if the store gave none, of the device.
        "INSERT INTO proofs SELECT platform, user_id, digest, digest FROM tokens",
        "DROP TABLE tokens",
        "DROP TABLE IF EXISTS sessions",
        "DROP TABLE IF EXISTS unacknowledged",
        sessions,
        "CREATE TABLE unacknowledged ("
        "player_id INTEGER, sequence INTEGER, number INTEGER, body BLOB NOT NULL, PRIMARY KEY (player_id, sequence))",
    },
    {
        "ALTER TABLE calendar ADD COLUMN noted INTEGER NOT NULL DEFAULT 0",
    },
    {
        "CREATE TABLE copied (day INTEGER NOT NULL)",  // the last day of which there is a copy
    },
    {
        "DROP TABLE copied",
        // Proofs of accounts that lead nowhere are no longer kept.
        "DELETE FROM proofs WHERE (platform, user_id) NOT IN (SELECT platform, user_id FROM accounts)",
    },
};

// Early servers stored no version of the tables, or a day in its place. `signs` names a column that was new in each
// version, so the last of them that a file has shows its version.
constexpr int firstDay = 10'000;
constexpr struct {
    const char *table, *column;
} signs[] = {{"players", "id"},   {"records", "owner"},  {"tokens", "digest"},
             {"accounts", "way"}, {"calendar", "noted"}, {"copied", "day"}};

bool has(Database& database, const char* table, const char* column) {
    return !database.run("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {table, column}).empty();
}

int versionOf(Database& database) {
    const auto number = std::get<std::int64_t>(database.run("PRAGMA user_version")[0][0]);
    if (number > 0 && number < firstDay) return int(number);
    int version = std::size(signs);
    while (version > 0 && !has(database, signs[version - 1].table, signs[version - 1].column)) --version;
    return version;
}

}  // namespace

void schema::update(Database& database, const std::function<void(int version)>& keep) {
    const int version = versionOf(database), newest = int(steps.size());
    if (version > newest)
        throw std::runtime_error("what the players have has the form " + std::to_string(version) +
                                 " of a newer server, and this one knows only " + std::to_string(newest) +
                                 ". To go back to how all was before it, rename players-version-" +
                                 std::to_string(newest) + ".db to players.db, and move players*.save elsewhere");
    if (version > 0 && version < newest) keep(version);
    database.run("BEGIN");
    for (int step = version; step < newest; ++step) {
        for (const auto& statement : steps[step]) database.run(statement);
    }
    if (!has(database, "sessions", "tables")) {  // some early versions left it like this when they failed to start
        database.run("DROP TABLE sessions");
        database.run(sessions);
    }
    for (const auto& keyless :
         database.run("SELECT name FROM sqlite_master AS made WHERE type = 'table' AND name <> 'sqlite_sequence' "
                      "AND 1 NOT IN (SELECT pk FROM pragma_table_info(made.name))"))
        throw std::logic_error("the table " + std::get<std::string>(keyless[0]) + " has no primary key");
    database.run("PRAGMA user_version = " + std::to_string(newest));
    database.run("COMMIT");
}
