#pragma once

#include <optional>
#include <string>

struct Account;
struct Visit;
class World;

// The guest's account that a device gets for another one's transfer code.
struct Moved {
    int server_id = 0;
    std::string user_id;   // empty for a code that nobody has
    std::string replaces;  // the name of the restaurant that the new device has there, if any
};
// Nothing when the server failed: the code still holds.
std::optional<Moved> moveRestaurant(World& game, const std::string& inherit_code, const std::string& machine_info);
// The restaurant is the new device's once that has come in with this account, while the code holds.
void arrive(Visit& visit, const Account& account);
