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
constexpr double patience = 1.1;  // who still taps with the answer in sight means the next one
}  // namespace

bool Clicks::down(Vec2 at, double now) {
    if (!awaited && now - last >= haste) {
        met = {};
        agreed = false;
    }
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

bool Clicks::meet(Node* widget) {
    const bool isSame = met.get() == widget;
    isElsewhere = (place - metAt).length() >= sameSpot;
    if (isElsewhere && !isSame) agreed = false;
    met = widget;
    metAt = place;
    return isSame;
}

bool Clicks::agree() {
    const bool hasAsked = asker.get() == met.get();
    const double seen = begun - answered;
    const bool counts = agreed ? hasAsked && std::min(seen, begun - agreedAt) >= patience
                               : seen >= (hasAsked || isElsewhere ? glance : haste);
    if (counts) agreedAt = begun;
    agreed = true;
    return counts;
}

void Clicks::interrupt() {
    meet(nullptr);
    agreed = true;
}

void Clicks::awaitAnswer() {
    agreed = awaited = true;
    asker = met;
}

void Clicks::answerShown(double now) {
    if (std::exchange(awaited, false)) answered = now;
    last = std::min(last, now);
}

}  // namespace engine
