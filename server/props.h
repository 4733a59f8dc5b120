#pragma once

#include <cstdint>

#include "server/save.pb.h"

struct Tables;
struct Visit;

// The most that a player may own.
std::int64_t limit(const Tables& tables, const save::Player& player, int prop_id);
std::int64_t owned(const Visit& visit, int prop_id);
// How many more of this item or currency the player can keep.
std::int64_t roomFor(const Visit& visit, int prop_id);
// Adds to what the player owns, up to the limit, and tells the client the new total. A negative count takes away,
// but never more than he has.
void give(Visit& visit, int prop_id, std::int64_t count);
// Takes the price. Pink diamonds stand in for missing decoration and advert coins; otherwise the request is refused
// when the player has too little.
void pay(Visit& visit, int prop_id, std::int64_t price);
