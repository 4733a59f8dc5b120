#pragma once

#include <functional>
#include <string>
#include <vector>

// The player of all pictures, who has finished the tutorial and owns some of everything. A domain adds what all screens
// should find of it in its own file in screens/:
//
//     const Sample pets{[](Sample::Kind kind) { ... }};
class Sample {
public:
    // A player such as there are many, or one with the longest name and the largest numbers.
    enum Kind { usual, extreme };

    explicit Sample(std::function<void(Kind)> add) { domains().push_back(std::move(add)); }
    // The record and the restaurant first, then the domains in no particular order.
    static void load(Kind kind);

private:
    static std::vector<std::function<void(Kind)>>& domains();
};

// What players and letters of the samples say, in the edition's language: from texts.json, or as the game has it.
std::string said(const std::string& korean);

struct SamplePlace {
    int config_id, m, n, direction = 1, level = 1;
};
// Another restaurant on the map, as large as the player's level makes it, with these decorations. What hangs on the
// walls has no direction.
void furnish(int floor, int wallpaper, const std::vector<SamplePlace>& places);
