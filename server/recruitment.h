#pragma once

#include <string>
#include <vector>

#include "reward.pb.h"
#include "server/activity_calendar.h"

struct Tables;
struct Visit;

// The pets that come more often while these activities run.
std::vector<int> favouredPets(const std::vector<Activity>& running);
// One draw from a pool of st_summon: a pet, or a skin. Nothing is paid or granted.
wire::RewardItemData drawRecruit(Visit& visit, int pool_id, const std::vector<int>& favoured);
// The published chances of all pools, as a web page.
std::string chancesPage(const Tables& tables, const std::vector<int>& favoured);
