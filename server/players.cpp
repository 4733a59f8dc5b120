#include "server/players.h"

#include <stdexcept>

#include "server/database.h"

using Blob = Database::Blob;

Players::Players(Database& database) : database(database) {
    database.run(
        "CREATE TABLE IF NOT EXISTS players ("
        "id INTEGER PRIMARY KEY, name TEXT NOT NULL UNIQUE, record BLOB NOT NULL)");
    database.run(
        "CREATE TABLE IF NOT EXISTS accounts ("
        "server_id INTEGER, platform INTEGER, user_id TEXT, machine_info TEXT NOT NULL, player_id INTEGER NOT NULL, "
        "PRIMARY KEY (server_id, platform, user_id)) WITHOUT ROWID");
}

std::optional<int> Players::find(Account& account) const {
    if (account.user_id.empty() && !account.machine_info.empty()) {
        const auto guests =
            database.run("SELECT user_id FROM accounts WHERE server_id = ? AND platform = ? AND machine_info = ?",
                         {account.server_id, account.platform, account.machine_info});
        if (!guests.empty()) account.user_id = std::get<std::string>(guests[0][0]);
    }
    const auto found =
        database.run("SELECT player_id FROM accounts WHERE server_id = ? AND platform = ? AND user_id = ?",
                     {account.server_id, account.platform, account.user_id});
    if (found.empty()) return {};
    return int(std::get<std::int64_t>(found[0][0]));
}

bool Players::nameIsTaken(const std::string& name) const {
    return !database.run("SELECT 1 FROM players WHERE name = ?", {name}).empty();
}

int Players::create(const Account& account, const save::Player& player) {
    int id = 0;
    database.transaction([&] {
        database.run("INSERT INTO players VALUES ((SELECT COALESCE(MAX(id), 100000) + 1 FROM players), ?, ?)",
                     {player.info().name(), Blob{player.SerializeAsString()}});
        id = int(database.lastInsertedId());
        database.run("INSERT INTO accounts VALUES (?, ?, ?, ?, ?)",
                     {account.server_id, account.platform, account.user_id, account.machine_info, id});
    });
    return id;
}

bool Players::bind(int player_id, int platform, const std::string& user_id) {
    return !database
                .run(
                    "INSERT INTO accounts SELECT server_id, ?, ?, '', player_id FROM accounts WHERE player_id = ? "
                    "LIMIT 1 ON CONFLICT DO NOTHING RETURNING player_id",
                    {platform, user_id, player_id})
                .empty();
}

save::Player Players::load(int player_id) const {
    const auto rows = database.run("SELECT record FROM players WHERE id = ?", {player_id});
    save::Player player;
    if (rows.empty() || !player.ParseFromString(std::get<Blob>(rows[0][0]).bytes)) {
        throw std::runtime_error("player " + std::to_string(player_id) + " cannot be read");
    }
    player.mutable_info()->set_player_id(player_id);
    for (auto& pet : *player.mutable_pets()) pet.set_own_id(player_id);
    return player;
}

void Players::store(const save::Player& player) {
    database.run("UPDATE players SET name = ?, record = ? WHERE id = ?",
                 {player.info().name(), Blob{player.SerializeAsString()}, player.info().player_id()});
}
