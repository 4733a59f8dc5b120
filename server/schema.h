#pragma once

#include <functional>

class Database;

// The database tables in which the players are stored. The database's `user_version` is the version of these tables.
namespace schema {

// Updates the tables from any version to the newest, completely or not at all. If they were made by an older program,
// `keep` is called with their version before they change.
void update(Database& database, const std::function<void(int version)>& keep);

}  // namespace schema
