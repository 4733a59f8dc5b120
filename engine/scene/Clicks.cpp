#include "engine/scene/Clicks.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Node.h"

namespace engine {

namespace {
// Between the halves of a double click, at most; who taps twice a second has rested. A finger comes down less exactly
// than a mouse; buttons lie further apart.
constexpr double haste = 0.35, sameSpot = 30;
constexpr double glance = 0.15;   // nobody goes by what he has seen for less
constexpr double patience = 1.1;  // who still taps on the same button then means it once more
}  // namespace

bool Clicks::down(Vec2 at, double now) {
    if (!awaited && now - last >= haste) rested = true;
    last = awaited ? never : now;  // who taps into a wait rests once the answer is there
    begun = now;
    if ((at - place).length() < sameSpot && now - first < haste) return true;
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

double Clicks::lookNeeded(bool goesOn, bool isElsewhere) const {
    if (goesOn) return wasMeant ? patience : never;  // in haste on one button: again after a second, if it has counted
    if (wasMeant || isElsewhere) return glance;
    return haste;  // another button at the same spot may have come up under the finger
}

bool Clicks::meet(Node* button) {
    const bool isSame = met.get() == button, isElsewhere = (place - metAt).length() >= sameSpot;
    const bool goesOn = !std::exchange(rested, false) && (isSame || !isElsewhere);
    wasMeant = isSame && (wasMeant || meant);
    met = button;
    metAt = place;
    meant = begun - brought >= lookNeeded(goesOn, isElsewhere);
    if (meant) brought = begun;
    return isSame;
}

void Clicks::answerShown(double now) {
    if (std::exchange(awaited, false)) brought = now;
    last = std::min(last, now);
}

}  // namespace engine
