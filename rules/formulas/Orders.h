#pragma once

#include <string>

namespace orders {

// What the number of an order with money begins with. The store hands it back to the server as it is. Accounts of two
// channels may have the same id, so the player's own, by its last digits, tells whose order it is.
inline std::string beginningOf(int server_id, const std::string& user_id, int player_id) {
    return std::to_string(server_id) + '_' + user_id + '_' + std::to_string(player_id % 10'000 + 1) + '_';
}

}  // namespace orders
