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
    // ":memory:" keeps all there alone, without a copy.
    explicit PlayersFile(const std::filesystem::path& file);

    // Copies all, once a day, and where the copy is lost or damaged, or somebody is missing in it; false while there is
    // nobody yet. A file without players never takes the place of a copy, and neither does a damaged one.
    bool keepCopy(int day);
    // Whether it did so on that day, with everybody.
    bool hasCopied(int day);
    // Mends records that something has written over, with what the copy has (server/damaged_records.h). Answers the
    // players who went back.
    std::vector<int> mend();
    // Whoever deletes the file, or a part of it, while the server runs takes nothing from the players.
    void rewriteIfDeleted();

private:
    const std::filesystem::path file, copy;
    const bool isInMemory;
    bool isDeleted = false;  // and not yet written anew
    struct {
        int day = 0;
        std::int64_t newest = 0;  // of the players
    } copied;
};
