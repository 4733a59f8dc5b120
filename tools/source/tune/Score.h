#pragma once

#include <istream>
#include <string>
#include <vector>

#include "Instruments.h"

struct Part {
    struct Played {
        double at;
        Note note;
    };
    Instrument instrument;
    double volume = 1, side = 0;  // left -1, right 1
    double room = 0.2;            // how much of the sound echoes
    std::vector<Played> notes{};
};

struct Tune {
    std::string file;
    double seconds = 0;  // to the end of the last bar
    double loud = -22;   // in decibels; 0 is the loudest there is
    bool loop = false;
    std::vector<Part> parts{};
};

// Reads the tunes of a score; art/sounds/README.md says how it is written. A mistake throws an error that names its
// line.
std::vector<Tune> readScore(std::istream& in);
