#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;

// Which taps belong together: the halves of a double click at one place, and those that go on without a rest, at one
// place or on one button. They mean one thing, and only by and by the next. Each `now` is on the dispatcher's clock of
// what was seen.
class Clicks {
public:
    // Answers whether this is the second half of a double click.
    bool down(Vec2 place, double now);
    void up(bool isTap, bool isSecondHalf, double now);
    void lifted(double now);  // a finger that reached nobody
    // Whatever was tapped before, the next tap counts.
    void forget() { *this = {}; }

    // The tap has met a button. Or nobody: something has come up by itself, and who taps on doesn't mean it. Answers
    // whether the one before has met the same.
    bool meet(Node* button);
    // Whether the player means what the button stands for now. He doesn't when he only goes on tapping, or can't have
    // read yet what has come.
    bool isMeant() const { return meant; }
    // The button has asked for something that is seen only later. Who taps on meanwhile rests from there on.
    void awaitAnswer() { awaitsAnswer = true; }
    void answerShown(double now);

private:
    static constexpr double longAgo = -1;

    // The last tap that was no second half of a double click.
    Vec2 place;
    double firstHalfAt = longAgo;

    // Taps that go on.
    double tappedAt = longAgo;
    double restsSince = longAgo;
    bool hasRested = true;  // since a tap met a button
    Weak<Node> lastMet;     // wherever on it the finger came down
    Vec2 lastMetAt;
    bool meant = false, meantBefore = false;  // by the last tap; by an earlier one on the same button

    // What they bring.
    bool awaitsAnswer = false;
    double viewChangedAt = longAgo;
};

}  // namespace engine
