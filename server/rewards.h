#pragma once

struct Visit;

// Gives the player one reward and tells the client. The kinds are those of st_reward; the number counts pieces, or for
// head icons and materials the seconds that they can be used, -1 for ever.
void grant(Visit& visit, int kind, int id, int number);
