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
// A restaurant is reached by keys, and the accounts kept here are the one truth about where each leads. What lies on
// the device is a key or a memory aid, and may be missing, old or lost.
//
//   Device key (`machine_info`). Made by the device, and stored before any server hears of it. Proves that it is this
//   device. Ends when its restaurant moves away.
//
//   Guest's id ("guest-..."). Given by the server, to a device the same on all its servers where that can be. Proves as
//   much as the device key, and ends with it: it is a short cut.
//
//   Store account (`platform`, `user_id`). Counts with a token, or on a device, that was seen with it. Never ends.
//
//   Transfer code. Proves that the restaurant's owner gave it away. Ends after a day, or when the new device has come
//   in; so does what was noted for it.
//
// Who comes in is looked for by the id that he names, then by his device's key, and only then is he new here. The reply
// says under which id he was found, and the client goes on with that one.
//
// What changes hands does so in two steps: it is noted, and done when the new side has come in. Until then the old way
// works, so a lost answer, a closed window, a full disk or a restart costs nothing. A transfer is noted by move() and
// done by arrive(); a binding is noted by the client (app/models/OwnAccount.h).

// An empty message of the type that a record or an appointment names; nothing for one of another program.
std::unique_ptr<google::protobuf::Message> newMessageOf(const std::string& kind);

// Who logs in: a store's account, or a guest.
struct Account {
    int server_id = 0;
    int platform = 0;
    std::string user_id;
    std::string machine_info;  // leads to a guest's restaurant, and vouches for a store's account

    // A guest's id is the server's own secret, and needs no other.
    bool isGuest() const { return user_id.empty() || user_id.starts_with("guest-"); }
};

// The stored players, and the records that the domains keep of each.
class Players {
public:
    static constexpr int everybody = 0;  // the owner of what all share

    explicit Players(Database& database);

    // The account's player. A guest's account gets the id under which he is known here.
    std::optional<int> find(Account& account) const;
    // The id for a guest who is new here: the one that his device has on another server, if it can have it here too; or
    // the one that he names when nobody has it, since a package from before he came may have been brought back.
    std::string newGuest(const Account& account) const;
    // For purchases alone: where he is now who once came in on this server under this id. There may be several, each
    // from another platform.
    std::vector<int> ofUser(int server_id, const std::string& user_id) const;
    // The restaurants of an account on all servers.
    std::vector<int> ofUser(const std::string& user_id) const;
    // Gives the device a guest's account that was made with the key common to all: the one whose id it names, or one
    // that is left when that id leads nowhere.
    void inherit(const Account& account);
    // No store can be asked from here, so its account belongs to the token and the device with which its first
    // restaurant was opened, and either of them vouches for a new one of the other. Of an account that leads nowhere
    // nothing is kept: anybody can make up thousands.
    bool prove(const Account& account, const std::string& token);
    // The key of the device on which he is a guest. Empty when there is none.
    std::string deviceOf(int player_id) const;
    // A player who has nothing but a name, and the account that leads there.
    int create(const std::string& name);
    void open(const Account& account, int player_id);
    // Lets a store account lead to a guest's player. False when it leads to another one, or the player has another.
    bool bind(int player_id, int platform, const std::string& user_id);

    // Notes that this device may take the player's restaurant over, and answers the account with which it does.
    Account move(int player_id, const std::string& machine_info);
    // Whose restaurant waits for the owner of such an account. Nobody's for any other one.
    std::optional<int> movingTo(const Account& account) const;
    // He has come in, be it on another server, from which he would go on under another id: it is his device's only way
    // on the player's server, and the player's only guest.
    void arrive(const Account& account);
    void callOffMoves(int player_id);
    // Whether this device had a restaurant here that another one has taken over.
    bool hasMovedAway(const Account& account) const;

    bool exists(int player_id) const;
    std::vector<int> ids() const;
    std::optional<int> named(const std::string& name) const;
    // Whatever the capitals; anybody but `seeker`.
    std::optional<int> namedLike(const std::string& name, int seeker) const;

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
