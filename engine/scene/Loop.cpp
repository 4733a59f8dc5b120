#include "engine/scene/Loop.h"

#include <algorithm>
#include <cassert>
#include <utility>

#include "engine/scene/Guard.h"

namespace engine {

namespace {
Loop* live = nullptr;
constexpr double frame = 1.0 / 60;
constexpr double longestFirstFrame = 1.0 / 30;
}  // namespace

Loop::Loop(Size screen) : screen(screen) {
    assert(!live);
    live = this;
}

Loop::~Loop() {
    clear();
    Object::freeReleased();
    live = nullptr;
}

Loop* Loop::current() { return live; }

void Loop::enterScene(const Ref<Node>& scene) {
    const Ref<Node> old = std::exchange(running, scene);
    if (old) {
        old->leave();
        old->endAll();
    }
    if (!scene || scene != running) return;  // a callback of the old scene has entered yet another one
    scene->enter();
    if (scene->isRunning()) scene->transitionFinished();
}

void Loop::step(double dt, double real, const std::function<void()>& input) {
    clock += dt;
    scheduler.beginFrame();
    dispatcher.beginFrame(dt);
    for (std::size_t i = 0; i < polls.size(); ++i) guarded("a poll", [&] { polls[i](dt); });
    if (input) input();
    dispatcher.endFrame();
    scheduler.step(dt, real);
    actions.step(dt);
    animate(dt);
    for (const auto& task : std::exchange(tasks, {})) guarded("a task", task);
    keyboard.offer();
    for (std::size_t i = 0; i < flushes.size(); ++i) guarded("a flush", flushes[i]);
    Object::freeReleased();
}

void Loop::advance(double seconds) {
    for (double left = seconds; left > 1e-6; left -= frame) step(std::min(left, frame));
}

void Loop::draw(Renderer& renderer) {
    if (running) running->drawScreen(renderer, screen);
}

void Loop::clear() {
    dispatcher.removeAll();
    dispatcher.setEnabled(true);
    scheduler.cancelAll();
    keyboard.detach();
    tasks.clear();
    if (const Ref<Node> old = std::exchange(running, nullptr)) old->silence();
}

void Loop::startAnimating(Node& node) {
    const auto found = std::find_if(animated.begin(), animated.end(), [&](auto& other) { return other.node == &node; });
    if (found == animated.end()) animated.push_back({&node, true});
}

void Loop::stopAnimating(Node& node) {
    for (Animated& entry : animated) {
        if (entry.node == &node) entry.node = nullptr;
    }
}

void Loop::animate(double dt) {
    for (std::size_t i = 0, count = animated.size(); i < count; ++i) {
        Node* const node = animated[i].node;
        if (!node || !node->isRunning() || node->isPaused()) continue;
        // The frame in which a figure was built must not skip its first movements.
        const double time = std::exchange(animated[i].fresh, false) ? std::min(dt, longestFirstFrame) : dt;
        guarded("an animation", [&] { node->animate(time); });
    }
    std::erase_if(animated, [](const Animated& entry) { return !entry.node; });
}

void Loop::forget(Node& node) {
    dispatcher.forget(node);
    actions.forget(node);
    if (node.ownsTimers) scheduler.cancelAllOf(node);
    if (!animated.empty()) stopAnimating(node);
}

}  // namespace engine
