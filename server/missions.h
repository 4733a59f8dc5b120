#pragma once

#include <vector>

struct Visit;

// Gives the player a mission of st_mission anew: those of an activity, of a season.
void startMission(Visit& visit, int mission_id);
// For a mission whose condition another domain decides.
void finishMission(Visit& visit, int mission_id);
// Takes away all missions of a class. The client learns of it when it asks for the list. As with every mission that
// goes, what can still be claimed comes by mail.
void dropMissions(Visit& visit, int mission_class);
// The same for one whose time is over. A finished one can still be claimed.
void dropUnfinishedMission(Visit& visit, int mission_id);

// The recipes of which an open mission wants a dish on the menu.
std::vector<int> recipesAskedFor(Visit& visit);

// This side mission, or with 0 one that the player doesn't have; none when the day's have all been given.
void giveSideMission(Visit& visit, int mission_id = 0);
