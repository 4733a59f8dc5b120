#include "server/players.h"

#include <stdexcept>

#include "rules/GuestKey.h"
#include "server/database.h"
#include "server/secrets.h"

using Blob = Database::Blob;

namespace {

bool hasRow(Database& database, std::string_view statement, const Database::Row& parameters) {
    return !database.run(statement, parameters).empty();
}

std::vector<int> idsIn(const std::vector<Database::Row>& rows) {
    std::vector<int> ids;
    for (const auto& row : rows) ids.push_back(int(std::get<std::int64_t>(row[0])));
    return ids;
}

std::optional<int> firstId(const std::vector<Database::Row>& rows) {
    if (rows.empty()) return {};
    return idsIn(rows)[0];
}

// The digest that is stored of an account's token, or of its device's key. It is empty if the login names none, and
// then never counts as a match: otherwise all logins without a token would prove the same.
Blob proofOf(const std::string& user_id, const std::string& secret) {
    return {secret.empty() ? "" : digestOf(user_id + '\0' + secret)};
}

}  // namespace

std::unique_ptr<google::protobuf::Message> newMessageOf(const std::string& kind) {
    using namespace google::protobuf;
    const auto* type = DescriptorPool::generated_pool()->FindMessageTypeByName(kind);
    if (!type) return nullptr;
    return std::unique_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(type)->New());
}

Players::Players(Database& database) : database(database) {}

std::optional<int> Players::find(Account& account) const {
    if (!account.isGuest()) {
        return firstId(
            database.run("SELECT player_id FROM accounts WHERE server_id = ? AND platform = ? AND user_id = ?",
                         {account.server_id, account.platform, account.user_id}));
    }
    const auto found = database.run(
        "SELECT user_id, player_id FROM accounts WHERE server_id = ?1 "
        "AND (user_id = ?2 AND way <> 'closed' OR machine_info = ?3 AND ?3 <> '' AND way = 'open') "
        "ORDER BY user_id = ?2 DESC, user_id LIMIT 1",
        {account.server_id, account.user_id, account.machine_info});
    if (found.empty()) return {};
    account.user_id = std::get<std::string>(found[0][0]);
    return int(std::get<std::int64_t>(found[0][1]));
}

std::string Players::newGuest(const Account& account) const {
    // The device's id on another server, unless that id has ever led to a restaurant on this one: it then stays with
    // that restaurant, as purchases still name it.
    const auto known = database.run(
        "SELECT user_id FROM accounts WHERE machine_info = ?1 AND ?1 <> '' AND way = 'open' "
        "AND user_id NOT IN (SELECT user_id FROM accounts WHERE server_id = ?2) LIMIT 1",
        {account.machine_info, account.server_id});
    if (!known.empty()) return std::get<std::string>(known[0][0]);
    const std::string fresh = "guest-" + newSecret();
    const bool isLost = account.user_id.size() == fresh.size() &&
                        !hasRow(database, "SELECT 1 FROM accounts WHERE user_id = ?", {account.user_id});
    return isLost ? account.user_id : fresh;
}

std::vector<int> Players::ofUser(int server_id, const std::string& user_id) const {
    return idsIn(database.run("SELECT DISTINCT player_id FROM accounts WHERE server_id = ? AND user_id = ?",
                              {server_id, user_id}));
}

std::vector<int> Players::ofUser(const std::string& user_id) const {
    return idsIn(database.run("SELECT DISTINCT player_id FROM accounts WHERE user_id = ?", {user_id}));
}

void Players::inherit(const Account& account) {
    database.run(
        "UPDATE accounts SET machine_info = ?1 WHERE server_id = ?2 AND user_id = ("
        "SELECT user_id FROM accounts WHERE server_id = ?2 AND machine_info = ?3 "
        "AND (user_id = ?4 OR ?4 NOT IN (SELECT user_id FROM accounts)) LIMIT 1) "
        "AND NOT EXISTS (SELECT 1 FROM accounts WHERE server_id = ?2 AND machine_info = ?1)",
        {account.machine_info, account.server_id, std::string(GuestKey::common), account.user_id});
}

bool Players::prove(const Account& account, const std::string& token) {
    if (token.empty() && account.machine_info.empty()) return false;
    const Database::Row claim{account.platform, account.user_id, proofOf(account.user_id, account.machine_info),
                              proofOf(account.user_id, token)};
    if (hasRow(database, "SELECT 1 FROM proofs WHERE platform = ? AND user_id = ?",
               {account.platform, account.user_id})) {
        Database::Row known = claim;
        known.push_back(account.machine_info);
        // A device also vouches for the store account if a guest's account on it leads to the same restaurant: its
        // owner is the player who has bound that restaurant to the store account.
        const bool isVouchedFor =
            hasRow(database,
                   "SELECT 1 FROM proofs WHERE platform = ?1 AND user_id = ?2 "
                   "AND (device = ?3 AND ?3 <> x'' OR token = ?4 AND ?4 <> x'') "
                   "UNION SELECT 1 FROM accounts AS store JOIN accounts AS guest USING (player_id) "
                   "WHERE store.platform = ?1 AND store.user_id = ?2 "
                   "AND guest.machine_info = ?5 AND ?5 <> '' AND guest.way = 'open'",
                   known);
        if (!isVouchedFor) return false;
    }
    database.run(
        "INSERT OR REPLACE INTO proofs SELECT ?1, ?2, ?3, ?4 "
        "WHERE EXISTS (SELECT 1 FROM accounts WHERE platform = ?1 AND user_id = ?2)",
        claim);
    return true;
}

std::string Players::deviceOf(int player_id) const {
    const auto found = database.run(
        "SELECT machine_info FROM accounts WHERE player_id = ? AND machine_info <> '' AND way = 'open' LIMIT 1",
        {player_id});
    return found.empty() ? "" : std::get<std::string>(found[0][0]);
}

int Players::create(const std::string& name) {
    ++writes;
    database.run("INSERT INTO players VALUES ((SELECT COALESCE(MAX(id), 100000) + 1 FROM players), ?, x'')", {name});
    return int(database.lastInsertedId());
}

void Players::open(const Account& account, int player_id) {
    database.run("INSERT INTO accounts VALUES (?, ?, ?, ?, ?, 'open')",
                 {account.server_id, account.platform, account.user_id, account.isGuest() ? account.machine_info : "",
                  player_id});
}

bool Players::bind(int player_id, int platform, const std::string& user_id) {
    const auto bound = database.run(
        "SELECT platform = ? AND user_id = ? FROM accounts WHERE player_id = ? AND user_id NOT GLOB 'guest-*'",
        {platform, user_id, player_id});
    if (!bound.empty()) return std::get<std::int64_t>(bound[0][0]) != 0;
    if (!hasRow(database,
                "INSERT INTO accounts SELECT server_id, ?1, ?2, '', player_id, 'open' FROM accounts "
                "WHERE player_id = ?3 LIMIT 1 ON CONFLICT DO NOTHING RETURNING player_id",
                {platform, user_id, player_id}))
        return false;
    // From now on, the device uses the store's account on every server, so the guest's restaurants on the other servers
    // are bound as well.
    database.run(
        "INSERT INTO accounts SELECT other.server_id, ?1, ?2, '', other.player_id, 'open' "
        "FROM accounts AS own JOIN accounts AS other USING (machine_info) "
        "WHERE own.player_id = ?3 AND own.way = 'open' AND other.way = 'open' AND machine_info <> '' "
        "AND other.player_id NOT IN (SELECT player_id FROM accounts WHERE user_id NOT GLOB 'guest-*') "
        "ON CONFLICT DO NOTHING",
        {platform, user_id, player_id});
    return true;
}

Account Players::move(int player_id, const std::string& machine_info) {
    const auto noted = [&] {
        return database.run(
            "SELECT server_id, platform, user_id FROM accounts "
            "WHERE player_id = ? AND machine_info = ? AND way = 'noted'",
            {player_id, machine_info});
    };
    // A device that asks again, because the answer got lost, gets the same account.
    if (noted().empty()) {
        database.run(
            "INSERT INTO accounts SELECT server_id, platform, ?, ?, player_id, 'noted' FROM accounts "
            "WHERE player_id = ? LIMIT 1",
            {"guest-" + newSecret(), machine_info, player_id});
    }
    const Database::Row row = noted().at(0);
    return {int(std::get<std::int64_t>(row[0])), int(std::get<std::int64_t>(row[1])), std::get<std::string>(row[2]),
            machine_info};
}

std::optional<int> Players::movingTo(const Account& account) const {
    return firstId(
        database.run("SELECT player_id FROM accounts WHERE user_id = ? AND way = 'noted'", {account.user_id}));
}

void Players::arrive(const Account& account) {
    const auto noted = database.run(
        "UPDATE accounts SET way = 'open' WHERE user_id = ? AND way = 'noted' "
        "RETURNING player_id, machine_info, server_id",
        {account.user_id});
    const auto& player_id = noted.at(0)[0];
    database.run("UPDATE accounts SET way = 'closed' WHERE player_id = ? AND user_id <> ? AND user_id GLOB 'guest-*'",
                 {player_id, account.user_id});
    // The new device may have had a restaurant here, which is given up. Purchases for it go to the restaurant that
    // takes its place.
    database.run(
        "UPDATE accounts SET way = 'closed', player_id = ?1 WHERE server_id = ?2 AND machine_info = ?3 "
        "AND user_id <> ?4 AND way = 'open'",
        {player_id, noted[0][2], noted[0][1], account.user_id});
}

void Players::callOffMoves(int player_id) {
    database.run("DELETE FROM accounts WHERE player_id = ? AND way = 'noted'", {player_id});
}

bool Players::hasMovedAway(const Account& account) const {
    return hasRow(database,
                  "SELECT 1 FROM accounts WHERE server_id = ?1 AND machine_info = ?2 AND ?2 <> '' AND way = 'closed'",
                  {account.server_id, account.machine_info});
}

bool Players::exists(int player_id) const {
    return !database.run("SELECT 1 FROM players WHERE id = ?", {player_id}).empty();
}

std::vector<int> Players::ids() const { return idsIn(database.run("SELECT id FROM players ORDER BY id")); }

std::optional<int> Players::named(const std::string& name) const {
    return firstId(database.run("SELECT id FROM players WHERE name = ?", {name}));
}

std::optional<int> Players::namedLike(const std::string& name, int seeker) const {
    return firstId(database.run("SELECT id FROM players WHERE name = ? COLLATE NOCASE AND id <> ?", {name, seeker}));
}

save::Player Players::load(int player_id) const {
    const auto rows = database.run("SELECT record, name FROM players WHERE id = ?", {player_id});
    save::Player player;
    if (rows.empty() || !player.ParseFromString(std::get<Blob>(rows[0][0]).bytes)) {
        throw std::runtime_error("player " + std::to_string(player_id) + " cannot be read");
    }
    player.mutable_info()->set_name(std::get<std::string>(rows[0][1]));  // a new player has nothing else yet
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
    std::string& stored = std::get<Blob>(rows[0][0]).bytes;
    if (!record.ParseFromString(stored))
        throw std::runtime_error(record.GetTypeName() + " of " + std::to_string(owner) + " cannot be read");
    return std::move(stored);
}

void Players::write(int owner, const google::protobuf::Message& record) {
    ++writes;
    database.run("INSERT OR REPLACE INTO records VALUES (?, ?, ?)",
                 {owner, record.GetTypeName(), Blob{record.SerializeAsString()}});
}
