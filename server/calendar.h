#pragma once

#include <google/protobuf/message.h>

#include <cstdint>

class Transaction;
class World;

// What is to happen at a time: the domains' routines (Duties::at) and what is to be told of a player (Visit::tellAt).
// An entry goes in the transaction that deals with it, so each happens once, whenever the server is killed.
class Calendar {
public:
    explicit Calendar(World& game);

    void note(std::int64_t time, int player_id, const google::protobuf::Message& event);
    // Lets all happen whose time has come, the earliest first. What fails is tried again a minute later.
    void catchUp();

private:
    struct Entry;
    void bringForward(std::int64_t now);
    void runRoutine(Transaction& transaction, const Entry& entry);
    void tell(Transaction& transaction, const Entry& entry);

    World& game;
    std::int64_t lastLook = 0;
    std::int64_t nextLook = 0;  // after one that failed
};
