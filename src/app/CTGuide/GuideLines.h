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
    NUMBERS(text_color_key);  // 1: it may have colour marks, and is not typed
};

// The edition's table of res/data/guide/, and that of Japan's lessons. Their keys differ.
class GuideLines {
public:
    // None for a key that the edition doesn't have.
    std::vector<GuideLine> of(int key);

private:
    std::map<int, std::vector<GuideLine>> lines;
};
