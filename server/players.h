#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "server/save.pb.h"

class Database;

// Who a player is
//
// A restaurant is reached by keys, and only the accounts kept here decide where each key leads. What is stored on the
// device is a key or a reminder, and may be missing, old or lost.
//
//   Device key (`machine_info`). Made by the device, and stored there before any server gets it. Proves that a login
//   comes from this device. Expires when its restaurant moves to another device.
//
//   Guest's id ("guest-..."). Made by the server; a device has the same one on all servers if possible. It is a
//   shortcut for the device key: it proves as much, and expires with it.
//
//   Store account (`platform`, `user_id`). Once it leads to a restaurant, it is accepted only with a token or from a
//   device that was used with it before. Never expires.
//
//   Transfer code. Proves that the owner gives the restaurant to another device. Expires after a day, or when the new
//   device has logged in. So does every transfer that was noted for it.
//
// A guest is looked up by the id that his login names, then by his device key. Only if neither leads anywhere is he new
// here. The reply says under which id he was found, and the client goes on with that one. A store account is looked up
// only by its id.
//
// A restaurant changes hands in two steps: the change is noted, and takes effect when the new device or account has
// logged in. Until then the old way in still works, so a lost answer, a closed window, a full disk or a restart costs
// nothing. A transfer is noted by move() and completed by arrive(); a binding is noted by the client
// (app/models/OwnAccount.h).

// An empty message of the type that a stored record or calendar entry names; nothing if this program has no such type.
std::unique_ptr<google::protobuf::Message> newMessageOf(const std::string& kind);

// Who logs in: a store's account, or a guest.
struct Account {
    int server_id = 0;
    int platform = 0;
    std::string user_id;
    std::string machine_info;  // the device key: leads to a guest's restaurant, or vouches for a store account

    // A guest's id is a secret that the server has made, so a guest needs no token.
    bool isGuest() const { return user_id.empty() || user_id.starts_with("guest-"); }
};

// The stored players, and the records that the domains keep of each.
class Players {
public:
    static constexpr int everybody = 0;  // the owner of the records that all players share

    explicit Players(Database& database);

    // Finds the account's player. In a guest's account, also sets the id under which he is known here.
    std::optional<int> find(Account& account) const;
    // Returns the id for a guest who is new here: the id that his device has on another server, if it is free here.
    // Otherwise the id that he names, if nobody has it: the server may have been restored from a backup that is older
    // than his account. Otherwise a new id.
    std::string newGuest(const Account& account) const;
    // For purchases only: the players to whom this id leads on this server, even if nobody can log in with it any more.
    // There may be several, each from another platform.
    std::vector<int> ofUser(int server_id, const std::string& user_id) const;
    // The restaurants of an account on all servers.
    std::vector<int> ofUser(const std::string& user_id) const;
    // Early versions gave all devices the same key (GuestKey::common). Gives this device a guest's account that still
    // has that key: the one whose id the device names or, if that id leads nowhere, any other.
    void inherit(const Account& account);
    // Whether the login may use this store account. The server can't ask the store, so the account belongs to the token
    // and the device with which its first restaurant was opened. Later, a known device may bring a new token, and a
    // known token may come from a new device. Nothing is kept for an account that leads nowhere, as anybody can make up
    // thousands.
    bool prove(const Account& account, const std::string& token);
    // The key of the device on which the player is a guest; empty if there is none.
    std::string deviceOf(int player_id) const;
    // Creates a player who has nothing but a name. open() then makes an account lead to him.
    int create(const std::string& name);
    void open(const Account& account, int player_id);
    // Makes a store account lead to a guest's player. False if it already leads to another player, or if this player
    // has another store account.
    bool bind(int player_id, int platform, const std::string& user_id);

    // Notes that this device may take over the player's restaurant, and returns the account with which it can do so.
    Account move(int player_id, const std::string& machine_info);
    // The player whose restaurant is waiting for a login with this account; nothing for any other account.
    std::optional<int> movingTo(const Account& account) const;
    // Completes the transfer to the device that has just logged in with this account, on any server. The account
    // becomes the device's only one on the restaurant's server. It also becomes the restaurant's only guest account.
    void arrive(const Account& account);
    void callOffMoves(int player_id);
    // Whether this device had a restaurant here that another device has taken over.
    bool hasMovedAway(const Account& account) const;

    bool exists(int player_id) const;
    std::vector<int> ids() const;
    std::optional<int> named(const std::string& name) const;
    // Like named(), but ignores upper and lower case, and never finds `seeker`.
    std::optional<int> namedLike(const std::string& name, int seeker) const;

    // The player as stored before the running transaction. For looking at many players; changes go through
    // Visit::other().
    save::Player load(int player_id) const;
    template <class Record>
    Record saved(int player_id) const {
        Record record;
        read(player_id, record);
        return record;
    }

    void store(const save::Player& player);
    // Fills `record` with the owner's stored one, and returns its bytes; both stay empty if there is none.
    std::string read(int owner, google::protobuf::Message& record) const;
    void write(int owner, const google::protobuf::Message& record);
    // Changes whenever anything may have been stored.
    std::uint64_t version() const { return writes; }

private:
    Database& database;
    std::uint64_t writes = 0;
};
