#pragma once

#include <cstdlib>
#include <string>

// The id of an order that is paid with money. The store hands it back to the server unchanged. It begins with the
// server, the user id and a mark. Accounts of two channels may have the same user id, so the mark's last two digits
// tell whose order it is. The rest of the mark is random, as the same product may be ordered twice within a second.
namespace orders {

inline constexpr int draws = 100;

inline std::string beginningOf(int server_id, const std::string& user_id) {
    return std::to_string(server_id) + '_' + user_id + '_';
}
inline int markOf(int player_id, int drawn) { return drawn * 100 + player_id % 100 + 1; }
inline bool isOf(int player_id, const std::string& order_id, const std::string& beginning) {
    return order_id.starts_with(beginning) &&
           (std::atoi(order_id.c_str() + beginning.size()) - 1) % 100 == player_id % 100;
}

}  // namespace orders
