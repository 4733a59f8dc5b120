#pragma once

#include "server/database.h"

// The file that holds all players, and what stands beside it
//
//   players-yesterday.db   all as it was when the day began, or within the last hour where somebody has joined since:
//                          takes the place of a file that is lost or damaged
//   players.db.damaged     what had to give way, each in a file of its own
//   players-version-5.db   as it was before a newer program changed the file's form; the older program still reads it
class PlayersFile : public Database {
public:
    explicit PlayersFile(const std::filesystem::path& file);

    // Copies all, once a day, and where the copy is lost or damaged, or somebody is missing in it; false while there is
    // nobody yet. A file without players never takes the place of a copy, and neither does a damaged one.
    bool keepCopy(int day);
    // Whether it did so on that day, with everybody.
    bool hasCopied(int day);
    // The database itself can't see that something has written over a record. Its owner goes back to the copy with all
    // that is kept of him: half of it would say that he has taken what the other half has lost. Where there is no copy
    // of him, that record becomes an empty one. What is left of it stays. Answers whose records went back.
    std::vector<int> mend();
    // Whoever takes the file, or a part of it, away from under the running server takes nothing from the players.
    void stay();

private:
    struct Owned;
    void rename(const Value& player);
    Value recordBefore(const std::string& place, const Row& key) const;
    Owned stateBefore(const Value& player) const;
    void goBack(const Value& player);

    const std::filesystem::path file, copy;
    const bool isInMemory;
    bool isAway = false;  // taken away, and not yet written anew
    struct {
        int day = 0;
        std::int64_t newest = 0;  // of the players
    } copied;
};
