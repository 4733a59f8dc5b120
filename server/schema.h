#pragma once

#include <functional>

class Database;

// The tables of what the players have. Its `user_version` says which form they have.
namespace schema {

// Brings them from whatever form it has to the newest, whole or not at all. `keep` hears of the form that an older
// program has made, before it changes.
void update(Database& database, const std::function<void(int version)>& keep);

}  // namespace schema
