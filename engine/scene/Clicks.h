#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Node;

// Tells which taps belong together: the halves of a double click at one spot, and taps that follow each other without a
// rest, at one spot or on one button. Taps that belong together count as one request, unless the player still taps
// after a second. Each `now` is a time on the clock of the dispatcher's `secondsSeen`.
class Clicks {
public:
    // Returns whether this is the second half of a double click.
    bool down(Vec2 place, double now);
    void up(bool isTap, bool isSecondHalf, double now);
    void lifted(double now);  // for a finger that came down while touches were off
    // Forgets all taps, so that the next one counts.
    void forget() { *this = {}; }

    // Notes which button the tap has reached. Null stands for something that has opened by itself, which a player who
    // keeps tapping doesn't mean. Returns whether the last tap before this one reached the same button.
    bool meet(Node* button);
    // Whether the player means what the button does now. He doesn't if he just keeps tapping, or can't have seen yet
    // what has appeared.
    bool isMeant() const { return meant; }
    // Call when the button has sent a request whose result shows only later. If the player taps while waiting, his
    // pause after that tap counts only from the answer on.
    void awaitAnswer() { awaitsAnswer = true; }
    void answerShown(double now);

private:
    static constexpr double longAgo = -1;

    // The last tap that wasn't the second half of a double click.
    Vec2 place;
    double firstHalfAt = longAgo;

    // Taps that follow each other without a rest.
    double tappedAt = longAgo;
    double restsSince = longAgo;
    bool hasRested = true;  // since a tap last reached a button
    Weak<Node> lastMet;     // the last button tapped, wherever on it
    Vec2 lastMetAt;
    // Whether the last tap was meant, and whether an earlier one on the same button was.
    bool meant = false, meantBefore = false;

    // The game's reaction to the taps.
    bool awaitsAnswer = false;
    double viewChangedAt = longAgo;
};

}  // namespace engine
