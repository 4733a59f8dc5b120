#include "engine/scene/Dispatcher.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {
constexpr double dragDistance = 10;  // after this distance, a scroll view around the widget may take the drag over
constexpr int pinchFingers[] = {-2, -3};
constexpr double pinchSpread = 100;
constexpr double pinchStep = 1.1;
// The most that the frame after a tap adds to `secondsSeen`. Thanks to this limit, a slow frame alone doesn't count as
// a pause between taps. A slow frame and a `glance` (Clicks.cpp) at its picture together do.
constexpr double longestBuilding = 0.2;

void dropClaims(auto& fingers, const Node& node) {
    for (auto& [id, finger] : fingers) std::erase_if(finger.claims, [&](auto& claim) { return claim.node == &node; });
}

}  // namespace

// ---- listeners ----

Dispatcher::ListenerRef Dispatcher::listen(int number, TouchListener listener) {
    auto added = std::make_shared<TouchListener>(std::move(listener));
    const auto place = std::upper_bound(numbered.begin(), numbered.end(), number,
                                        [](int wanted, const Numbered& other) { return wanted < other.number; });
    numbered.insert(place, {number, added});
    return added;
}

Dispatcher::ListenerRef Dispatcher::listen(Node& node, TouchListener listener) {
    auto added = std::make_shared<TouchListener>(std::move(listener));
    bound.emplace(&node, added);
    return added;
}

Dispatcher::MultiRef Dispatcher::listen(MultiTouchListener listener) {
    return multi.emplace_back(std::make_shared<MultiTouchListener>(std::move(listener)));
}

void Dispatcher::remove(const ListenerRef& listener) {
    if (!listener) return;
    std::erase_if(numbered, [&](const Numbered& other) { return other.listener == listener; });
    std::erase_if(bound, [&](const auto& other) { return other.second == listener; });
    for (auto& [id, finger] : fingers) {
        std::erase_if(finger.claims, [&](const Claim& claim) { return claim.listener == listener; });
    }
}

void Dispatcher::remove(const MultiRef& listener) {
    std::erase(multi, listener);
    for (auto& [id, finger] : fingers) std::erase(finger.followers, listener);
}

void Dispatcher::removeAll() {
    numbered.clear();
    bound.clear();
    multi.clear();
    fingers.clear();
    clicks.answerShown(nextPicture());  // an awaited answer won't come any more
}

void Dispatcher::nodeLeft(Node& node) {
    std::vector<std::pair<Claim, Touch>> waiting;
    for (const auto& [id, finger] : fingers) {
        for (const Claim& claim : finger.claims) {
            if (claim.node == &node) waiting.emplace_back(claim, finger.touch);
        }
    }
    dropClaims(fingers, node);
    for (const auto& [claim, touch] : waiting) tell(claim, Phase::cancelled, touch);
}

void Dispatcher::forget(Node& node) {
    if (!bound.empty()) bound.erase(&node);
    dropClaims(fingers, node);
}

// ---- a finger's way ----

void Dispatcher::collect(Node& node, Vec2 point, bool cutOff, std::vector<Claim>& targets) const {
    if (!node.isVisible()) return;
    const bool childrenCutOff = cutOff || node.cutsOff(point);
    const auto& order = node.inDrawingOrder();
    const auto middle = std::find_if(order.begin(), order.end(), [](Node* child) { return child->z() >= 0; });
    for (auto child = order.end(); child != middle;) collect(**--child, point, childrenCutOff, targets);
    if (!node.isPaused()) {
        const auto [first, last] = bound.equal_range(&node);
        for (auto listener = last; listener != first;) {
            --listener;
            targets.push_back({listener->second.get(), &node, listener->second});
        }
        if (TouchTarget* target = node.touchTarget(); target && !cutOff) targets.push_back({target, &node, nullptr});
    }
    for (auto child = middle; child != order.begin();) collect(**--child, point, childrenCutOff, targets);
}

std::vector<Dispatcher::Claim> Dispatcher::targetsAt(Vec2 point) const {
    std::vector<Claim> targets;
    if (Node* scene = Loop::current()->scene()) collect(*scene, point, false, targets);
    return targets;
}

bool Dispatcher::reaches(const Node& node) const {
    const Vec2 middle = node.toWorld({node.size().width / 2, node.size().height / 2});
    const auto targets = targetsAt(middle);
    const auto first = std::ranges::find_if(
        targets, [middle](const Claim& target) { return !target.listener && target.node->swallowsAt(middle); });
    return isEnabled() && first != targets.end() && first->node == &node;
}

// Offers the touch to one target. Returns whether the touch goes no further.
bool Dispatcher::offer(Finger& finger, const Claim& claim) {
    if (claim.listener && !claim.listener->enabled) return false;
    if (claim.node && !claim.node->isRunning()) return false;
    bool claimed = false;
    const Touch touch = finger.touch;
    guarded("a touch handler", [&] { claimed = claim.target->touchBegan(touch); });
    if (!fingers.contains(touch.finger)) {  // the handler has ended the touch
        if (claimed) tell(claim, Phase::cancelled, touch);
        return true;
    }
    if (!claimed) return false;
    if (claim.target->countsEachTap() && clicks.meet(claim.node)) finger.isSecondHalf = false;
    if (!claim.node || claim.node->isRunning()) finger.claims.push_back(claim);
    for (Node* node = claim.node; node; node = node->parent()) node->touchedInside();
    return claim.target->swallowsTouches();
}

void Dispatcher::fingerDown(int id, Vec2 position) {
    if (fingers.contains(id)) return;
    const bool isSecondHalf = clicks.down(position, secondsSeen);
    noteTap();
    if (!isEnabled()) return;
    reportMoves();
    Finger& finger = fingers[id];
    finger.isSecondHalf = isSecondHalf;
    finger.touch = {id, position, position, position};
    finger.reported = position;

    const auto ahead = numbered;
    for (const Numbered& listener : ahead) {
        if (offer(finger, {listener.listener.get(), nullptr, listener.listener})) return;
    }
    for (const Claim& target : targetsAt(position)) {
        if (offer(finger, target)) return;
    }
    finger.followers = multi;
    std::erase_if(finger.followers, [](const MultiRef& listener) { return !listener->enabled; });
    const auto followers = finger.followers;
    const Touch touch = finger.touch;
    for (const MultiRef& listener : followers) tell(listener, &MultiTouchListener::began, {touch});
}

void Dispatcher::tell(const Claim& claim, Phase phase, const Touch& touch) {
    const bool isOff = claim.listener && !claim.listener->enabled;
    if (isOff && phase == Phase::moved) return;
    guarded("a touch handler", [&] {
        if (phase == Phase::moved) return claim.target->touchMoved(touch);
        phase == Phase::ended && !isOff ? claim.target->touchEnded(touch) : claim.target->touchCancelled(touch);
    });
}

void Dispatcher::fingerMoved(int id, Vec2 position) {
    auto found = fingers.find(id);
    if (found == fingers.end() || !enabled || found->second.touch.position == position) return;
    found->second.touch.previous = found->second.touch.position;
    found->second.touch.position = position;
    handOverDrag(found->second);

    // Looks the claims up anew, as any handler may remove others or end the touch.
    const auto claimsNow = [&] {
        found = fingers.find(id);
        return found == fingers.end() ? std::vector<Claim>() : found->second.claims;
    };
    for (const Claim& claim : claimsNow()) {
        const auto now = claimsNow();
        if (std::none_of(now.begin(), now.end(), [&](const Claim& other) { return other.target == claim.target; }))
            continue;
        const Touch touch = found->second.touch;  // a copy: the handler may end the touch and still read it
        tell(claim, Phase::moved, touch);
        if (claim.target->swallowsTouches()) return;
    }
    unreportedMoves |= fingers.contains(id) && !fingers[id].followers.empty();
}

// Removes each claim before telling its target, so that no target hears of the end twice. Once a target has swallowed
// the touch, the targets behind it get "cancelled".
void Dispatcher::finish(int id, Phase phase) {
    reportMoves();
    for (auto found = fingers.find(id); found != fingers.end(); found = fingers.find(id)) {
        auto& claims = found->second.claims;
        const Touch touch = found->second.touch;
        const bool isSecondHalf = found->second.isSecondHalf;
        if (claims.empty()) {
            const auto followers = std::move(found->second.followers);
            fingers.erase(found);
            const auto which = phase == Phase::ended ? &MultiTouchListener::ended : &MultiTouchListener::cancelled;
            for (const MultiRef& listener : followers) tell(listener, which, {touch});
            return;
        }
        const Claim claim = claims.front();
        claims.erase(claims.begin());
        tell(claim, isSecondHalf && !claim.listener ? Phase::cancelled : phase, touch);
        if (claim.target->swallowsTouches()) phase = Phase::cancelled;
    }
}

// ---- who has a finger ----

bool Dispatcher::isTouched(const Node& node) const {
    const auto isInside = [&](const Claim& claim) {
        const Node* inside = claim.node;
        while (inside && inside != &node) inside = inside->parent();
        return inside != nullptr;
    };
    return std::any_of(fingers.begin(), fingers.end(), [&](const auto& entry) {
        const Finger& finger = entry.second;
        return !finger.liftedWhileOff && std::any_of(finger.claims.begin(), finger.claims.end(), isInside);
    });
}

void Dispatcher::keep(int id) {
    if (const auto found = fingers.find(id); found != fingers.end()) found->second.isTakenForGood = true;
}

void Dispatcher::handOverDrag(Finger& finger) {
    const Vec2 way = finger.touch.position - finger.touch.start;
    if (way.length() < dragDistance) return;
    finger.isSecondHalf = false;
    if (finger.isTakenForGood) return;
    for (const Claim& claim : finger.claims) {
        for (Node* node = claim.node; node; node = node->parent()) {
            if (node->takesDrag(way)) return handOver(finger, *node);
        }
    }
}

void Dispatcher::handOver(Finger& finger, Node& view) {
    finger.isTakenForGood = true;
    const Touch touch = finger.touch;
    const Claim taker{view.touchTarget(), &view, nullptr};
    auto others = std::exchange(finger.claims, {});
    const bool isKnown = std::erase_if(others, [&](const Claim& claim) { return claim.target == taker.target; });
    const auto watchers = std::stable_partition(
        others.begin(), others.end(), [](const Claim& claim) { return !claim.listener || !claim.listener->watches; });
    finger.claims.assign(watchers, others.end());
    others.erase(watchers, others.end());
    if (isKnown) finger.claims.push_back(taker);
    const auto followers = std::exchange(finger.followers, {});
    for (const Claim& claim : others) tell(claim, Phase::cancelled, touch);
    for (const MultiRef& listener : followers) tell(listener, &MultiTouchListener::cancelled, {touch});
    if (isKnown || !view.isRunning() || !fingers.contains(touch.finger)) return;
    // Begins the touch as if the finger had come down on the view.
    fingers[touch.finger].claims.push_back(taker);
    guarded("a touch handler",
            [&] { taker.target->touchBegan({touch.finger, touch.start, touch.start, touch.start}); });
}

void Dispatcher::fingerUp(int id) {
    const auto found = fingers.find(id);
    if (found == fingers.end()) return clicks.lifted(secondsSeen);  // the finger came down while touches were off
    const Touch& touch = found->second.touch;
    clicks.up((touch.position - touch.start).length() < dragDistance, found->second.isSecondHalf, secondsSeen);
    noteTap();
    if (!enabled) {
        found->second.liftedWhileOff = true;
        return;
    }
    finish(id, Phase::ended);
}

void Dispatcher::fingerCancelled(int id) {
    if (!enabled) return fingerUp(id);
    if (fingers.contains(id)) finish(id, Phase::cancelled);
}

// While the game builds what a tap or an answer has brought up, the player sees nothing new. So that frame counts as
// seen only up to a limit.
void Dispatcher::beginFrame(double dt) {
    secondsSeen += std::min(dt, std::exchange(nextFrameAtMost, unlimited));
    frameTime = std::min(dt, std::exchange(lastFrame, dt));
}

void Dispatcher::noteTap() { nextFrameAtMost = std::min(nextFrameAtMost, longestBuilding); }

void Dispatcher::endFrame() { reportMoves(); }

void Dispatcher::cancelAll() {
    std::vector<int> ids;
    for (const auto& [id, finger] : fingers) ids.push_back(id);
    for (int id : ids) fingerCancelled(id);
}

double Dispatcher::nextPicture() {
    nextFrameAtMost = frameTime;
    return secondsSeen + frameTime;
}

bool Dispatcher::isEnabled() const { return enabled && secondsSeen >= offUntil; }

void Dispatcher::letSee(double seconds) {
    offUntil = nextPicture() + seconds;
    clicks.meet(nullptr);
}

void Dispatcher::setEnabled(bool on) {
    if (std::exchange(enabled, on) == on || !on) return;
    std::vector<int> lifted;
    for (const auto& [id, finger] : fingers) {
        if (finger.liftedWhileOff) lifted.push_back(id);
    }
    for (int id : lifted) finish(id, Phase::cancelled);
}

// ---- several fingers ----

void Dispatcher::tell(const MultiRef& listener, MultiTouchListener::Handler MultiTouchListener::* which,
                      const std::vector<Touch>& touches) {
    const auto handler = (*listener).*which;
    if (handler) guarded("a touch handler", [&] { handler(touches); });
}

void Dispatcher::reportMoves() {
    if (!std::exchange(unreportedMoves, false)) return;
    const auto listeners = multi;
    for (const MultiRef& listener : listeners) {
        std::vector<Touch> touches;
        bool moved = false;
        for (const auto& [id, finger] : fingers) {
            const auto& followers = finger.followers;
            if (std::find(followers.begin(), followers.end(), listener) == followers.end()) continue;
            Touch touch = finger.touch;
            touch.previous = finger.reported;
            moved |= !(touch.previous == touch.position);
            touches.push_back(touch);
        }
        if (moved && listener->enabled) tell(listener, &MultiTouchListener::moved, touches);
    }
    for (auto& [id, finger] : fingers) finger.reported = finger.touch.position;
}

void Dispatcher::wheel(Vec2 position, double steps) {
    if (!enabled || steps == 0 || isTouched()) return;
    for (const Claim& target : targetsAt(position)) {
        if (target.listener || !target.node->swallowsAt(position)) continue;
        bool isOnGround = false;  // the ground is what a pinch zooms, with all that stands on it
        for (Node* node = target.node; node; node = node->parent()) {
            if (node->takesDrag({0, steps}) || node->takesDrag({steps, 0})) return node->scrollBy({steps, steps});
            isOnGround |= node->fields.get("ground", false);
        }
        if (!isOnGround) return;
    }
    // Pretends that two fingers spread or close around the pointer.
    const double spread = pinchSpread * std::pow(pinchStep, steps);
    std::vector<Touch> touches;
    for (int side : {-1, 1}) {
        const Vec2 start = position + Vec2{side * pinchSpread, 0};
        touches.push_back({pinchFingers[side > 0], start, start, start});
    }
    const auto listeners = multi;
    for (const MultiRef& listener : listeners) {
        if (!listener->enabled) continue;
        tell(listener, &MultiTouchListener::began, touches);
        auto spreading = touches;
        for (Touch& touch : spreading) touch.position.x = position.x + (touch.start.x < position.x ? -spread : spread);
        tell(listener, &MultiTouchListener::moved, spreading);
        tell(listener, &MultiTouchListener::ended, spreading);
    }
}

}  // namespace engine
