#pragma once

#include "server/database.h"

// The file that holds all players, and what stands beside it
//
//   players-yesterday.db   all as it was when the day began: takes the place of a file that is lost or damaged
//   players.db.damaged     what had to give way, each in a file of its own
//   players-version-5.db   as it was before a newer program changed the file's form; the older program still reads it
class PlayersFile : public Database {
public:
    explicit PlayersFile(const std::filesystem::path& file);

    // Copies all, once a day, and where the copy is lost or damaged; false while there is nobody yet. A file without
    // players never takes the place of a copy, and neither does a damaged one.
    bool keepCopy(int day);
    // The database itself can't see that something has written over a record. That record alone goes back to the day
    // before, or becomes an empty one, and what is left of it stays. Answers whose records went back.
    std::vector<int> mend();
    // Whoever takes the file away from under the running server takes nothing from the players.
    void stay();

private:
    void rename(const Value& player);
    Value recordBefore(const std::string& place, const Row& key) const;

    const std::filesystem::path file, copy;
    const bool isInMemory;
    bool isAway = false;  // taken away, and not yet written anew
};
