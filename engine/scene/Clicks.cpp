#include "engine/scene/Clicks.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/scene/Node.h"

namespace engine {

namespace {
// `haste` is the longest time between the halves of a double click, in seconds; at two taps a second, the player has
// rested in between. `sameSpot` is the distance within which two taps are at one spot: a finger is less exact than a
// mouse, and buttons are further apart.
constexpr double haste = 0.35, sameSpot = 30;
constexpr double glance = 0.15;  // in seconds; nobody reacts sooner to something new
constexpr double patience = 1.1;
constexpr double never = std::numeric_limits<double>::infinity();
}  // namespace

bool Clicks::down(Vec2 at, double now) {
    if (!awaitsAnswer && now - restsSince >= haste) hasRested = true;
    restsSince = awaitsAnswer ? never : now;  // after a tap during the wait, the rest begins with the answer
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
        meant = meantBefore && lookTime >= patience;  // a player who still taps it after a second wants it again
    else if (meantBefore || !isSameSpot)
        meant = lookTime >= glance;  // the player knows the button, or has moved to it
    else
        meant = lookTime >= haste;  // the button may have appeared under his finger
    if (meant) viewChangedAt = tappedAt;
    return isSame;
}

void Clicks::answerShown(double now) {
    if (std::exchange(awaitsAnswer, false)) viewChangedAt = now;
    restsSince = std::min(restsSince, now);
}

}  // namespace engine
