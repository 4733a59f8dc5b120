#include "engine/scene/Dispatcher.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Guard.h"
#include "engine/scene/Loop.h"

namespace engine {

namespace {
constexpr double dragDistance = 10;  // from here on a drag may belong to a scroll view around the widget
constexpr double holdTime = 0.5;     // a finger that has rested this long holds, and never scrolls
constexpr double justDown = -1;      // in place of the time held: its first frame does not count
constexpr int pinchFingers[] = {-2, -3};
constexpr double pinchSpread = 100;
constexpr double pinchStep = 1.1;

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
}

// A widget that is held lets go of the finger: whatever began with the touch must end.
void Dispatcher::nodeLeft(Node& node) {
    std::vector<std::pair<TouchTarget*, Touch>> waiting;
    for (const auto& [id, finger] : fingers) {
        for (const Claim& claim : finger.claims) {
            if (claim.node == &node && !claim.listener) waiting.emplace_back(claim.target, finger.touch);
        }
    }
    dropClaims(fingers, node);
    for (const auto& [target, touch] : waiting) guarded("a touch handler", [&] { target->touchCancelled(touch); });
}

void Dispatcher::forget(Node& node) {
    if (!bound.empty()) bound.erase(&node);
    dropClaims(fingers, node);
}

// ---- a finger's way ----

void Dispatcher::collect(Node& node, Vec2 point, bool cutOff, std::vector<Claim>& targets) const {
    if (!node.isVisible()) return;
    const bool childrenCutOff = cutOff || node.cutsOff(point);
    const auto order = node.inDrawingOrder();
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

// Answers whether the touch ends here.
bool Dispatcher::offer(Finger& finger, const Claim& claim) {
    if (claim.listener && !claim.listener->enabled) return false;
    if (claim.node && !claim.node->isRunning()) return false;
    bool claimed = false;
    guarded("a touch handler", [&] { claimed = claim.target->touchBegan(finger.touch); });
    if (!claimed) return false;
    if (!claim.node || claim.node->isRunning()) finger.claims.push_back(claim);
    for (Node* node = claim.node; node; node = node->parent()) node->touchedInside();
    return claim.target->swallowsTouches();
}

void Dispatcher::fingerDown(int id, Vec2 position) {
    if (!enabled || fingers.contains(id)) return;
    reportMoves();
    Finger& finger = fingers[id];
    finger.touch = {id, position, position, position};
    finger.reported = position;
    finger.held = justDown;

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
    for (const MultiRef& listener : followers) tell(listener, &MultiTouchListener::began, {finger.touch});
}

bool Dispatcher::pass(int id, Phase phase) {
    const auto found = fingers.find(id);
    if (found == fingers.end()) return false;
    const auto claims = found->second.claims;
    for (const Claim& claim : claims) {
        // A handler before may have removed, cancelled or taken over this one.
        const auto& now = found->second.claims;
        if (std::none_of(now.begin(), now.end(), [&](const Claim& other) { return other.target == claim.target; }))
            continue;
        if (claim.listener && !claim.listener->enabled) continue;
        const Touch touch = found->second.touch;
        guarded("a touch handler", [&] {
            if (phase == Phase::moved) claim.target->touchMoved(touch);
            if (phase == Phase::ended) claim.target->touchEnded(touch);
            if (phase == Phase::cancelled) claim.target->touchCancelled(touch);
        });
        if (claim.target->swallowsTouches()) return true;
    }
    return false;
}

bool Dispatcher::handsOverDrag(Finger& finger) {
    const Vec2 way = finger.touch.position - finger.touch.start;
    if (way.length() < dragDistance || (!finger.strayed && finger.held >= holdTime)) return false;
    finger.strayed = true;
    for (const Claim& claim : finger.claims) {
        for (Node* node = claim.node; node; node = node->parent()) {
            if (!node->takesDrag(way)) continue;
            if (node == claim.node) return false;  // drags itself
            handOver(finger.touch.finger, *node);
            return true;
        }
    }
    return false;
}

void Dispatcher::handOver(int id, Node& view) {
    const auto found = fingers.find(id);
    if (found == fingers.end()) return;
    const auto inside = [&](const Claim& claim) {
        for (Node* node = claim.node; node; node = node->parent()) {
            if (node == &view) return claim.node != &view;
        }
        return false;
    };
    auto& claims = found->second.claims;
    std::vector<Claim> taken;
    std::copy_if(claims.begin(), claims.end(), std::back_inserter(taken), inside);
    std::erase_if(claims, inside);
    TouchTarget* target = view.touchTarget();
    const bool known = std::any_of(claims.begin(), claims.end(), [&](const Claim& c) { return c.node == &view; });
    const Touch touch = found->second.touch;
    for (const Claim& claim : taken) {
        guarded("a touch handler", [&] { claim.target->touchCancelled(touch); });
    }
    if (!known && target && view.isRunning() && fingers.contains(id)) {
        guarded("a touch handler", [&] { target->touchBegan(touch); });
        fingers[id].claims.insert(fingers[id].claims.begin(), {target, &view, nullptr});
    }
}

void Dispatcher::fingerMoved(int id, Vec2 position) {
    const auto found = fingers.find(id);
    if (found == fingers.end() || !enabled || found->second.touch.position == position) return;
    Finger& finger = found->second;
    finger.touch.previous = finger.touch.position;
    finger.touch.position = position;
    handsOverDrag(finger);
    if (pass(id, Phase::moved)) return;
    unreportedMoves |= !finger.followers.empty();
}

void Dispatcher::finish(int id, Phase phase) {
    reportMoves();
    const bool swallowed = pass(id, phase);
    const auto found = fingers.find(id);
    if (found == fingers.end()) return;
    const Finger finger = std::move(found->second);
    fingers.erase(found);
    if (swallowed && phase == Phase::ended && finger.followers.empty()) return;
    for (const MultiRef& listener : finger.followers) {
        tell(listener, phase == Phase::ended ? &MultiTouchListener::ended : &MultiTouchListener::cancelled,
             {finger.touch});
    }
}

void Dispatcher::fingerUp(int id) {
    const auto found = fingers.find(id);
    if (found == fingers.end()) return;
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

void Dispatcher::cancelAll() {
    std::vector<int> ids;
    for (const auto& [id, finger] : fingers) ids.push_back(id);
    for (int id : ids) fingerCancelled(id);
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

void Dispatcher::tell(const MultiRef& listener, MultiTouchListener::Handler MultiTouchListener::*which,
                      const std::vector<Touch>& touches) {
    const auto handler = (*listener).*which;
    if (handler && listener->enabled) guarded("a touch handler", [&] { handler(touches); });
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
        if (moved) tell(listener, &MultiTouchListener::moved, touches);
    }
    for (auto& [id, finger] : fingers) finger.reported = finger.touch.position;
}

// `dt` went by before this frame's touches. So a finger that has moved on in this frame is not known to have rested for
// so long, however slow the device.
void Dispatcher::endFrame(double dt) {
    reportMoves();
    for (auto& [id, finger] : fingers) finger.held = finger.held == justDown ? 0 : finger.held + dt;
}

void Dispatcher::wheel(Vec2 position, double steps) {
    if (!enabled || steps == 0) return;
    for (const Claim& target : targetsAt(position)) {
        if (target.listener || !target.node->swallowsAt(position)) continue;
        for (Node* node = target.node; node; node = node->parent()) {
            if (node->takesDrag({0, steps}) || node->takesDrag({steps, 0})) return node->scrollBy({steps, steps});
        }
        return;
    }
    // Two fingers that spread or close around the pointer.
    const double spread = pinchSpread * std::pow(pinchStep, steps);
    std::vector<Touch> touches;
    for (int side : {-1, 1}) {
        const Vec2 start = position + Vec2{side * pinchSpread, 0};
        touches.push_back({pinchFingers[side > 0], start, start, start});
    }
    const auto listeners = multi;
    for (const MultiRef& listener : listeners) {
        tell(listener, &MultiTouchListener::began, touches);
        auto spreading = touches;
        for (Touch& touch : spreading) touch.position.x = position.x + (touch.start.x < position.x ? -spread : spread);
        tell(listener, &MultiTouchListener::moved, spreading);
        tell(listener, &MultiTouchListener::ended, spreading);
    }
}

}  // namespace engine
