#pragma once

#include <map>
#include <string>
#include <vector>

constexpr double rate = 44100;
using Wave = std::vector<float>;

// What makes an animal's voice its own. For each value, 1 is ordinary.
struct Throat {
    double size = 1;  // a small one sounds bright
    double bend = 1;  // how far the voice glides
    double peak = 1;  // above 1 the mouth opens late
    double rough = 1;
};

struct Note {
    double frequency;
    double length;  // seconds for which it is held; it may ring on
    double force;   // 0 to 1
    unsigned seed;  // no two plucks are alike
    Throat throat{};
};

using Instrument = Wave (*)(const Note&);
const std::map<std::string, Instrument>& instruments();
