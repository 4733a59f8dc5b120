#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
}

// A plank with news rises from below the screen to its middle, rests there, and leaves over the top edge. In the
// tutorial it rests higher.
struct Flight {
    double height;  // of the plank
    double beyond;  // the edges, where it begins and ends
    double rest;    // seconds
    std::function<void()> whenOver = [] {};
};
void flyThrough(engine::Node& plank, Flight flight, const std::string& words = "");

double shownHeight(const engine::Node& picture);  // with the scale of what it is on

// For what moves in its own way: how high it rests. That is the middle of the screen, or below what rests there
// already, so that both can be read. The same words again cover themselves.
double takePlace(engine::Node& plank, double height, const std::string& words = "");
// Something is still to be read, and more of it may follow.
bool newsFlies();
