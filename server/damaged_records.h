#pragma once

#include <filesystem>
#include <vector>

class Database;

// Records that something has written over, which the database itself can't see
//
// A player goes back to the copy with all that is kept of him: half of it would say that he has taken what the other
// half has lost. Where there is no copy of him, the damaged record alone becomes an empty one. What all players share
// goes back record by record. What is left of a damaged record stays, as "damaged KIND".
//
// Answers the players whose records went back. Whose own record is empty has to begin anew.
std::vector<int> mendRecords(Database& players, const std::filesystem::path& copy);
