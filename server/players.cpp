#include "server/players.h"

#include <openssl/sha.h>

#include <stdexcept>

#include "rules/GuestKey.h"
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
    database.run(
        "CREATE TABLE IF NOT EXISTS tokens ("
        "platform INTEGER, user_id TEXT, digest BLOB NOT NULL, PRIMARY KEY (platform, user_id)) WITHOUT ROWID");
    database.transaction([&] {
        if (!database.run("SELECT 1 FROM sqlite_master WHERE name = 'records'").empty()) return;
        database.run(
            "CREATE TABLE records (owner INTEGER, kind TEXT, record BLOB NOT NULL, PRIMARY KEY (owner, kind))");
        // These were once part of the player, with the same field numbers.
        for (const std::string kind : {"save.Missions", "save.Shops", "save.Mailbox", "save.GiftCodes"}) {
            database.run("INSERT INTO records SELECT id, ?, record FROM players", {kind});
        }
    });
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

std::optional<int> Players::ofUser(int server_id, const std::string& user_id) const {
    const auto found = database.run("SELECT DISTINCT player_id FROM accounts WHERE server_id = ? AND user_id = ?",
                                    {server_id, user_id});
    if (found.size() != 1) return {};
    return int(std::get<std::int64_t>(found[0][0]));
}

void Players::inherit(const Account& account) {
    database.run("UPDATE accounts SET machine_info = ? WHERE server_id = ? AND platform = ? AND machine_info = ?",
                 {account.machine_info, account.server_id, account.platform, std::string(GuestKey::common)});
}

bool Players::prove(int platform, const std::string& user_id, const std::string& token) {
    const std::string secret = user_id + '\0' + token;
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
    const Database::Row claim{platform, user_id, Blob{{std::begin(digest), std::end(digest)}}};
    database.run("INSERT OR IGNORE INTO tokens VALUES (?, ?, ?)", claim);
    return !database.run("SELECT 1 FROM tokens WHERE platform = ? AND user_id = ? AND digest = ?", claim).empty();
}

int Players::create(const std::string& name) {
    ++writes;
    database.run("INSERT INTO players VALUES ((SELECT COALESCE(MAX(id), 100000) + 1 FROM players), ?, x'')", {name});
    return int(database.lastInsertedId());
}

void Players::open(const Account& account, int player_id) {
    database.run("INSERT INTO accounts VALUES (?, ?, ?, ?, ?)",
                 {account.server_id, account.platform, account.user_id, account.machine_info, player_id});
}

bool Players::bind(int player_id, int platform, const std::string& user_id) {
    const auto bound = database.run(
        "SELECT platform = ? AND user_id = ? FROM accounts WHERE player_id = ? AND user_id NOT GLOB 'guest-*'",
        {platform, user_id, player_id});
    if (!bound.empty()) return std::get<std::int64_t>(bound[0][0]) != 0;
    return !database
                .run(
                    "INSERT INTO accounts SELECT server_id, ?, ?, '', player_id FROM accounts WHERE player_id = ? "
                    "LIMIT 1 ON CONFLICT DO NOTHING RETURNING player_id",
                    {platform, user_id, player_id})
                .empty();
}

std::optional<int> Players::move(int player_id, const std::string& user_id, const std::string& machine_info) {
    const auto guest = database.run(
        "SELECT server_id, user_id FROM accounts WHERE player_id = ? AND user_id GLOB 'guest-*'", {player_id});
    if (guest.empty()) return {};
    // The device finds one account by its key.
    database.run("UPDATE accounts SET machine_info = '' WHERE machine_info = ?", {machine_info});
    database.run("UPDATE accounts SET user_id = ?, machine_info = ? WHERE user_id = ?",
                 {user_id, machine_info, std::get<std::string>(guest[0][1])});
    return int(std::get<std::int64_t>(guest[0][0]));
}

bool Players::exists(int player_id) const {
    return !database.run("SELECT 1 FROM players WHERE id = ?", {player_id}).empty();
}

std::vector<int> Players::ids() const {
    std::vector<int> all;
    for (const auto& row : database.run("SELECT id FROM players ORDER BY id")) {
        all.push_back(int(std::get<std::int64_t>(row[0])));
    }
    return all;
}

std::optional<int> Players::named(const std::string& name) const {
    const auto rows = database.run("SELECT id FROM players WHERE name = ?", {name});
    if (rows.empty()) return {};
    return int(std::get<std::int64_t>(rows[0][0]));
}

save::Player Players::load(int player_id) const {
    const auto rows = database.run("SELECT record FROM players WHERE id = ?", {player_id});
    save::Player player;
    if (rows.empty() || !player.ParseFromString(std::get<Blob>(rows[0][0]).bytes)) {
        throw std::runtime_error("player " + std::to_string(player_id) + " cannot be read");
    }
    player.GetReflection()->MutableUnknownFields(&player)->Clear();
    player.mutable_info()->set_player_id(player_id);
    for (auto& pet : *player.mutable_pets()) pet.set_own_id(player_id);
    return player;
}

void Players::store(const save::Player& player) {
    ++writes;
    database.run("UPDATE players SET name = ?, record = ? WHERE id = ?",
                 {player.info().name(), Blob{player.SerializeAsString()}, player.info().player_id()});
}

std::string Players::read(int owner, google::protobuf::Message& record) const {
    auto rows = database.run("SELECT record FROM records WHERE owner = ? AND kind = ?", {owner, record.GetTypeName()});
    if (rows.empty()) return {};
    std::string& bytes = std::get<Blob>(rows[0][0]).bytes;
    if (!record.ParseFromString(bytes)) {
        throw std::runtime_error(record.GetTypeName() + " of " + std::to_string(owner) + " cannot be read");
    }
    record.GetReflection()->MutableUnknownFields(&record)->Clear();
    return std::move(bytes);
}

void Players::write(int owner, const google::protobuf::Message& record) {
    ++writes;
    database.run("INSERT OR REPLACE INTO records VALUES (?, ?, ?)",
                 {owner, record.GetTypeName(), Blob{record.SerializeAsString()}});
}
