#pragma once

#include <string>

#include "reward.pb.h"

struct Tables;
struct Visit;

// One draw from a pool of st_summon: a pet, or a skin. Nothing is paid or granted.
wire::RewardItemData drawRecruit(Visit& visit, int pool_id);
// The published chances of all pools, as a page of the web.
std::string chancesPage(const Tables& tables);
