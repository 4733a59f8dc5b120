#pragma once

#include <optional>
#include <string>

struct Account;
struct Visit;
class World;

// The guest's account that a device gets for the transfer code of another device.
struct Moved {
    int server_id = 0;
    std::string user_id;   // empty for a code that nobody has
    std::string replaces;  // the name of the restaurant that the new device has there, if any
};
// Lets a device take over the restaurant with this transfer code. Returns nothing if the server failed: the code is
// then still valid.
std::optional<Moved> moveRestaurant(World& game, const std::string& inherit_code, const std::string& machine_info);
// Completes a transfer if this is the account that the new device got for it, and the code is still valid.
void arrive(Visit& visit, const Account& account);
