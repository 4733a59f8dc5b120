#include "engine/scene/Clicks.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/scene/Node.h"

namespace engine {

namespace {
// Between the halves of a double click, at most; who taps twice a second has rested. A finger comes down less exactly
// than a mouse; buttons lie further apart.
constexpr double haste = 0.35, sameSpot = 30;
constexpr double glance = 0.15;  // nobody goes by what he has seen for less
constexpr double patience = 1.1;
constexpr double never = std::numeric_limits<double>::infinity();
}  // namespace

bool Clicks::down(Vec2 at, double now) {
    if (!awaitsAnswer && now - restsSince >= haste) hasRested = true;
    restsSince = awaitsAnswer ? never : now;  // who taps into a wait rests once the answer is there
    tappedAt = now;
    if ((at - place).length() < sameSpot && now - firstHalfAt < haste) return true;
    firstHalfAt = now;
    place = at;
    return false;
}

void Clicks::lifted(double now) {
    if (!awaitsAnswer) restsSince = now;
}

void Clicks::up(bool isTap, bool isSecondHalf, double now) {
    lifted(now);
    if (!isTap)
        firstHalfAt = longAgo;
    else if (!isSecondHalf)
        firstHalfAt = now;
}

bool Clicks::meet(Node* button) {
    const bool isSame = lastMet.get() == button, isSameSpot = (place - lastMetAt).length() < sameSpot;
    const bool goesOn = !std::exchange(hasRested, false) && (isSame || isSameSpot);
    meantBefore = isSame && (meantBefore || meant);
    lastMet = button;
    lastMetAt = place;

    const double lookTime = tappedAt - viewChangedAt;
    if (goesOn)
        meant = meantBefore && lookTime >= patience;  // who still taps on it after a second wants it once more
    else if (meantBefore || !isSameSpot)
        meant = lookTime >= glance;  // he knows the button, or has gone to it
    else
        meant = lookTime >= haste;  // it may have come up under his finger
    if (meant) viewChangedAt = tappedAt;
    return isSame;
}

void Clicks::answerShown(double now) {
    if (std::exchange(awaitsAnswer, false)) viewChangedAt = now;
    restsSince = std::min(restsSince, now);
}

}  // namespace engine
