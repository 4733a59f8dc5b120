#pragma once

#include <cstdlib>
#include <string>

// The number of an order with money, which the store hands back to the server as it is. Accounts of two channels may
// have the same id, so the mark behind it tells by its last two digits whose order it is. The rest of the mark is
// drawn: the same may be ordered twice within a second.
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
