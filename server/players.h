#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "server/save.pb.h"

class Database;

// Who logs in: a platform's account, or a guest known by the id that the server gave, or by the device.
struct Account {
    int server_id = 0;
    int platform = 0;
    std::string user_id;
    std::string machine_info;  // kept for guests only
};

// The stored players, and the records that the domains keep of each.
class Players {
public:
    static constexpr int everybody = 0;  // the owner of what all share

    explicit Players(Database& database);

    // The account's player. A guest without an id gets the id that belongs to the device.
    std::optional<int> find(Account& account) const;
    // The player of an account whose platform is not known; nothing when there are several.
    std::optional<int> ofUser(int server_id, const std::string& user_id) const;
    // Gives the device the guest account that was made with the key common to all, if that is still to be had.
    void inherit(const Account& account);
    // No store can be asked from here, so its account belongs to the token that it first came with.
    bool prove(int platform, const std::string& user_id, const std::string& token);
    // A player who has nothing but a name, and the account that leads there.
    int create(const std::string& name);
    void open(const Account& account, int player_id);
    // Lets a store account lead to a guest's player. False when it leads to another one, or the player has another.
    bool bind(int player_id, int platform, const std::string& user_id);

    // Gives the guest's account that leads to the player to another device, under another id, and answers its server.
    // Nothing when only a store account leads there.
    std::optional<int> move(int player_id, const std::string& user_id, const std::string& machine_info);

    bool exists(int player_id) const;
    std::vector<int> ids() const;
    std::optional<int> named(const std::string& name) const;

    // As stored before the running transaction: for looking at many players. Changes go through Visit::other.
    save::Player load(int player_id) const;
    template <class Record>
    Record saved(int player_id) const {
        Record record;
        read(player_id, record);
        return record;
    }

    void store(const save::Player& player);
    // Returns the stored bytes.
    std::string read(int owner, google::protobuf::Message& record) const;
    void write(int owner, const google::protobuf::Message& record);
    // Differs from an earlier one when anything may have been stored since.
    std::uint64_t version() const { return writes; }

private:
    Database& database;
    std::uint64_t writes = 0;
};
