#pragma once

#include <optional>
#include <string>

#include "server/save.pb.h"

class Database;

// Who logs in: a platform's account, or a guest known by the id that the server gave, or by the device.
struct Account {
    int server_id = 0;
    int platform = 0;
    std::string user_id;
    std::string machine_info;  // kept for guests only
};

// The stored players. Each is one row, so that none can be half written.
class Players {
public:
    explicit Players(Database& database);

    // The account's player. A guest without an id gets the id that belongs to the device.
    std::optional<int> find(Account& account) const;
    bool nameIsTaken(const std::string& name) const;
    int create(const Account& account, const save::Player& player);
    // Lets one more account lead to the player. False when it leads to one already.
    bool bind(int player_id, int platform, const std::string& user_id);

    save::Player load(int player_id) const;
    void store(const save::Player& player);

private:
    Database& database;
};
