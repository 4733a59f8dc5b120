#pragma once

#include <optional>
#include <string>

class World;

// The guest's account that a device gets for another one's transfer code.
struct Moved {
    int server_id = 0;
    std::string user_id;
    std::string replaces;  // the name of the restaurant that the new device has there, if any
};
// Nothing for a code that nobody has.
std::optional<Moved> moveRestaurant(World& game, const std::string& inherit_code, const std::string& machine_info);
