#pragma once

#include <fstream>

#include "server/database.h"

// Stores the players as earlier programs did, in a database file. `changes` are the statements that turn today's form
// into that of the earlier program.
inline void keepAsBefore(const std::filesystem::path& folder, Database& players,
                         const std::vector<const char*>& changes) {
    for (const char* name : {"players.save", "players-twin.save"}) std::filesystem::remove(folder / name);
    const auto file = folder / "players.db";
    std::ofstream(file, std::ios::binary) << players.copy();
    Database earlier(file);
    earlier.run("BEGIN");
    for (const char* change : changes) earlier.run(change);
    earlier.run("COMMIT");
}
