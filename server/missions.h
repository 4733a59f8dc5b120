#pragma once

#include <vector>

struct Visit;

// Gives the player a mission of st_mission, from its beginning even if he has it already. For the missions of
// activities and seasons.
void startMission(Visit& visit, int mission_id);
// Finishes a mission whose condition another domain checks.
void finishMission(Visit& visit, int mission_id);
// Takes away all missions of a class. The client learns of it when it asks for the list. As with every mission that
// goes, what can still be claimed comes by mail.
void dropMissions(Visit& visit, int mission_class);
// Takes away a mission whose time is over, unless it is finished: then it can still be claimed.
void dropUnfinishedMission(Visit& visit, int mission_id);

// The recipes that open missions want to see on the menu.
std::vector<int> recipesAskedFor(Visit& visit);

// Gives the player this side mission, or with 0 one that he doesn't have. Does nothing if he has already had as many
// today as a day allows.
void giveSideMission(Visit& visit, int mission_id = 0);
