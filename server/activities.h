#pragma once

#include <cstdint>
#include <vector>

#include "rules/tables/RestaurantRows.h"
#include "server/activity_calendar.h"

struct Visit;

// The list stays valid until the end of the request.
const std::vector<Activity>& runningActivities(Visit& visit);

// What the market asks for these goods now, as a share of their usual price.
double marketDiscount(Visit& visit, int shop_id, int goods_id);
// Notes that the player leaves the chapter `from`. When an activity's chapter ends while he is in it, he returns to the
// regular chapter that he left last.
void rememberWayBack(Visit& visit, const ChapterRow& from);
// Whether a running activity lets the restaurant move to this chapter. A contest does so only until its play has ended.
bool isChapterOffered(Visit& visit, int chapter_id);
