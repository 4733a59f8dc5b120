#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
}

// How flyThrough() moves a plank.
struct Flight {
    double height;  // of the plank
    double beyond;  // how far outside the screen the plank begins and ends
    double rest;    // seconds in the middle
    std::function<void()> whenOver = [] {};
};
// Shows a message on a plank that rises from below the screen to its middle, rests there, and leaves over the top edge.
// During the tutorial it rests higher.
void flyThrough(engine::Node& plank, Flight flight, const std::string& words = "");

double shownHeight(const engine::Node& picture);  // including the scale of its parents

// Returns the y coordinate at which a plank rests, for callers that move the plank themselves. That is the middle of
// the screen, or below the messages that rest there already, so that all can be read. A message covers an earlier one
// with the same `words`.
double takePlace(engine::Node& plank, double height, const std::string& words = "");
// Whether a message is still on the screen. More may follow it.
bool newsFlies();
