#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;

// Which taps at one place belong together: the halves of a double click, and those that go on without a rest, which
// agree to one thing at most. Each `now` is on the dispatcher's clock of what was seen.
class Clicks {
public:
    // Answers whether this is the second half of a double click.
    bool down(Vec2 place, double now);
    void up(bool isTap, bool isSecondHalf, double now);
    void lifted(double now);  // a finger that reached nobody
    // Whether the tap before has met this widget, too.
    bool goOnFor(Node* widget);
    // Whatever was tapped before, the next tap counts.
    void forget() { *this = {}; }

    // False when these taps have agreed to something already, or can't have meant a button that an answer has brought.
    bool agree(Node* button);
    // The tap has asked for something that is seen only later. Whoever goes on tapping meanwhile rests from there on.
    void awaitAnswer(Node* button);
    void answerShown(double now);

private:
    static constexpr double never = 1e9;

    Vec2 place;
    double first = -1;       // when the last tap came that was no second half
    double last = -1;        // and the last of all
    bool elsewhere = false;  // than the tap before
    bool agreed = false;
    Weak<Node> met, metBefore;  // a widget that counts or agrees, wherever on it the finger came down
    bool awaited = false;       // an answer
    Weak<Node> asker;           // the button that has asked
    double answered = -1;
    double answerSeen = never;  // for how long, before this tap
};

}  // namespace engine
