#include "engine/scene/Clicks.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Node.h"

namespace engine {

namespace {
// Between the halves of a double click, at most; who taps twice a second has rested. A finger comes down less exactly
// than a mouse; buttons lie further apart.
constexpr double haste = 0.35, sameSpot = 30;
constexpr double glance = 0.15;  // nobody goes by what he has seen for less
}  // namespace

bool Clicks::down(Vec2 at, double now) {
    const double rest = awaited ? 0 : now - last;
    elsewhere = (at - place).length() >= sameSpot;
    if (rest >= haste || elsewhere) agreed = false;
    if (rest >= haste) met = {};
    if (elsewhere) first = -1;
    answerSeen = now - answered;
    last = awaited ? never : now;  // who taps into a wait rests once the answer is there
    metBefore = met;
    if (now - first < haste) return true;
    if (rest >= glance) met = {};  // else a thumb that misses in haste lets the other buy again
    first = now;
    place = at;
    return false;
}

void Clicks::lifted(double now) {
    if (!awaited) last = now;
}

void Clicks::up(bool isTap, bool isSecondHalf, double now) {
    lifted(now);
    if (!isTap)
        first = -1;
    else if (!isSecondHalf)
        first = now;
}

bool Clicks::goOnFor(Node* widget) {
    met = widget;
    return metBefore.get() == widget;
}

bool Clicks::agree(Node* button) {
    const bool goesOn = std::exchange(agreed, true), hasMet = goOnFor(button);
    return !goesOn && !hasMet && answerSeen >= (asker.get() == button || elsewhere ? glance : haste);
}

void Clicks::awaitAnswer(Node* button) {
    agreed = awaited = true;
    asker = button;
}

void Clicks::answerShown(double now) {
    if (std::exchange(awaited, false)) answered = now;
    last = std::min(last, now);
}

}  // namespace engine
