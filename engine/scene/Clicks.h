#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;

// Which taps belong together: the halves of a double click at one place, and those that go on without a rest, at one
// place or on one button. They agree to one thing, and only by and by to the next. Each `now` is on the dispatcher's
// clock of what was seen.
class Clicks {
public:
    // Answers whether this is the second half of a double click.
    bool down(Vec2 place, double now);
    void up(bool isTap, bool isSecondHalf, double now);
    void lifted(double now);  // a finger that reached nobody
    // The tap has met a button. Answers whether the one before has met it, too.
    bool meet(Node* button);
    // Whatever was tapped before, the next tap counts.
    void forget() { *this = {}; }

    // Whether the tap means what the button stands for now. It doesn't when it goes on from one that has agreed
    // already, or when nobody can have read yet what an answer has brought.
    bool agree();
    // Something has come up by itself. Who taps on doesn't mean it.
    void interrupt();
    // The button has asked for something that is seen only later. Whoever goes on tapping meanwhile rests from there
    // on.
    void awaitAnswer();
    void answerShown(double now);

private:
    static constexpr double never = 1e9;

    // Of double clicks.
    Vec2 place;
    double first = -1;  // when the last tap came that was no second half

    // Of taps that go on.
    double begun = -1, last = -1;  // when the last one came down, and was lifted
    Weak<Node> met;                // the button that was tapped last, wherever on it the finger came down
    Vec2 metAt;
    bool isElsewhere = false;  // than the button before
    bool agreed = false;       // they have, or can't any more
    double agreedAt = -1;

    // Of answers.
    bool awaited = false;
    Weak<Node> asker;  // the button that has asked for the last one
    double answered = -1;
};

}  // namespace engine
