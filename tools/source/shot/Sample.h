#pragma once

#include <functional>
#include <string>
#include <vector>

// The player whose game all pictures show. He has finished the tutorial, and owns some of everything. Each domain adds
// its part in its own file in screens/:
//
//     const Sample pets{[](Sample::Kind kind) { ... }};
class Sample {
public:
    // An average player, or one with the longest name and the largest numbers.
    enum Kind { usual, extreme };

    explicit Sample(std::function<void(Kind)> add) { domains().push_back(std::move(add)); }
    // Loads the player's record and the restaurant first, then what the domains add, in no particular order.
    static void load(Kind kind);

private:
    static std::vector<std::function<void(Kind)>>& domains();
};

// Translates what players and mails say in the samples into the edition's language: from texts.json, or else with the
// game's own translations.
std::string said(const std::string& korean);

struct SamplePlace {
    int config_id, m, n, direction = 1, level = 1;
};
// Replaces the restaurant on the map by one that is as large as the player's level makes it, with these decorations.
// For what hangs on the walls, `direction` has no effect.
void furnish(int floor, int wallpaper, const std::vector<SamplePlace>& places);
