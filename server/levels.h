#pragma once

#include <cstdint>

struct Visit;

// Told when the restaurant has reached a higher level.
struct RestaurantGrew {};

// Experience of the player and of the restaurant, with the levels it brings.
void gainExp(Visit& visit, std::int64_t amount);
void gainSceneExp(Visit& visit, std::int64_t amount);
