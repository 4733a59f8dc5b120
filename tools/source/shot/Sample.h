#pragma once

#include <vector>

// Logs in, without a server, a player who has finished the tutorial and owns some of everything.
void loadSamplePlayer();

struct SamplePlace {
    int config_id, m, n, direction = 1, level = 1;
};
// Another restaurant on the map, with these decorations. What hangs on the walls has no direction.
void furnish(int room, int floor, int wallpaper, const std::vector<SamplePlace>& places);
