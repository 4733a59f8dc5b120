#pragma once

#include <cstdint>

struct Visit;

// Event for when the restaurant has reached a higher level.
struct RestaurantGrew {};

// Add experience to the player or the restaurant, with the levels that it brings.
void gainExp(Visit& visit, std::int64_t amount);
void gainSceneExp(Visit& visit, std::int64_t amount);
