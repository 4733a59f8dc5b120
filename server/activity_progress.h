#pragma once

#include "server/activities_save.pb.h"

struct Visit;

// What is stored of the player in one activity, and of one of its rows. Empty at first.
save::ActivityProgress& progressOf(Visit& visit, int active_id);
save::ActivityProgress::Row& rowOf(save::ActivityProgress& progress, int id);
