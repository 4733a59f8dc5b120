#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "rules/Days.h"

class World;

// Seconds that a store may take to confirm a payment. An order that seems to be older counts as made when it is
// confirmed.
inline constexpr std::int64_t longestConfirmation = secondsADay;

// A purchase with money. It reaches the game from the pay server, not over the player's connection.
struct Order {
    int server_id = 0;
    std::string user_id;
    std::string order_id;
    int product_id = 0;
};

struct Receipt {
    bool booked = false;  // whether the player got the product, now or when the order first came
    std::string message;  // for the player
};

// Gives the player the product, but only once for each order. Returns nothing if the server failed: the order may be
// sent again.
std::optional<Receipt> bookOrder(World& game, const Order& order);
