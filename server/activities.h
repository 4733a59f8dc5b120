#pragma once

#include <cstdint>
#include <vector>

#include "rules/tables/RestaurantRows.h"
#include "server/activity_calendar.h"

struct Visit;

// Those that run now.
const std::vector<Activity>& runningActivities(Visit& visit);

// The share of its price that the market asks for these goods now.
double marketDiscount(Visit& visit, int shop_id, int goods_id);
// The player leaves this chapter for another one. He is back in it when an activity's chapter ends on him.
void rememberWayBack(Visit& visit, const ChapterRow& from);
// Whether an activity lets the restaurant move to this chapter of its own now.
bool isChapterOffered(Visit& visit, int chapter_id);
