#pragma once

#include <map>
#include <string>
#include <vector>

constexpr double rate = 44100;
using Wave = std::vector<float>;

struct Note {
    double frequency;
    double length;  // held for so many seconds; what rings on comes after
    double force;   // 0 to 1
    unsigned seed;  // no two plucks are alike
};

using Instrument = Wave (*)(const Note&);
const std::map<std::string, Instrument>& instruments();
