#pragma once

#include <google/protobuf/message.h>

#include <cstdint>

class Transaction;
class World;

// Everything that is planned for a certain time: the domains' routines (Duties::at) and events for players
// (Visit::tellAt). Each entry happens exactly once, even if the server is killed: it is deleted in the transaction that
// handles it.
class Calendar {
public:
    explicit Calendar(World& game);

    void note(std::int64_t time, int player_id, const google::protobuf::Message& event);
    // Runs everything that is due, the earliest first. What fails is retried a minute later.
    void catchUp();

private:
    struct Entry;
    void bringForward(std::int64_t now);
    void runRoutine(Transaction& transaction, const Entry& entry);
    void tell(Transaction& transaction, const Entry& entry);

    World& game;
    std::int64_t lastLook = 0;
    std::int64_t nextLook = 0;  // when to retry after a failure
};
