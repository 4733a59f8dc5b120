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
    void awaitAnswer() { awaited = true; }
    void answerShown(double now);

private:
    static constexpr double never = 1e9;
    // Seconds for which the player must have seen what his last tap has brought, before this one counts.
    double lookNeeded(bool goesOn, bool isElsewhere) const;

    // Of double clicks.
    Vec2 place;
    double first = -1;  // when the last tap came that was no second half

    // Of taps that go on.
    double begun = -1, last = -1;  // when the last one came down, and was lifted
    bool rested = true;            // the player has, since a tap met a button
    Weak<Node> met;                // the last button, wherever on it the finger came down
    Vec2 metAt;
    bool meant = false, wasMeant = false;  // by the last tap that met it, and by one before

    // Of what they bring.
    bool awaited = false;  // an answer
    double brought = -1;   // when there was something new to see
};

}  // namespace engine
