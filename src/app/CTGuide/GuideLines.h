#pragma once

#include <map>
#include <vector>

#include "rules/tables/Columns.h"

// One thing that the tutorial says.
struct GuideLine {
    COLUMNS;
    NUMBERS(key);
    NUMBERS(type_id);  // where the speaker stands: 1 left, 2 right, 3 in the middle
    TEXTS(name);
    NUMBERS(pet_id);
    TEXTS(des);
    NUMBERS(text_color_key);  // 1: `des` may have colour marks, and isn't typed letter by letter
};

// Reads the edition's table in res/data/guide/ and that of Japan's lessons. No key is in both.
class GuideLines {
public:
    // Returns the lines for a key; none if the edition doesn't have it.
    std::vector<GuideLine> of(int key);

private:
    std::map<int, std::vector<GuideLine>> lines;
};
