#include "engine/scene/Action.h"

#include <algorithm>
#include <span>

#include "engine/scene/Guard.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

constexpr double tolerance = 1e-6;

class Move : public Change {
public:
    Move(double seconds, Vec2 target, bool relative) : Change(seconds), target(target), relative(relative) {}

protected:
    void begin(Node& node) override {
        way = relative ? target : target - node.position();
        done = {};
    }
    // Moves the node on from where it is by now, so that two moves of one node add up.
    void update(Node& node, double progress) override {
        if (!relative && progress == 1) return node.setPosition(target);
        const Vec2 next = way * progress;
        node.setPosition(node.position() + next - done);
        done = next;
    }

private:
    Vec2 target, way, done;
    bool relative;
};

class Scale : public Change {
public:
    Scale(double seconds, Vec2 target) : Change(seconds), target(target) {}

protected:
    void begin(Node& node) override { start = node.scale(); }
    void update(Node& node, double progress) override {
        const Vec2 scale = progress == 1 ? target : start + (target - start) * progress;
        node.setScale(scale.x, scale.y);
    }

private:
    Vec2 start, target;
};

class Fade : public Change {
public:
    Fade(double seconds, double target) : Change(seconds), target(target) {}

protected:
    void begin(Node& node) override { start = node.opacity(); }
    void update(Node& node, double progress) override { node.setOpacity(start + (target - start) * progress); }

private:
    double start = 0, target;
};

class Blink : public Change {
public:
    Blink(double seconds, int times) : Change(seconds), times(times) {}

protected:
    void begin(Node& node) override { visible = node.isVisible(); }
    void update(Node& node, double progress) override {
        const double part = progress * times;
        node.setVisible(progress >= 1 ? visible : part - std::floor(part) > 0.5);
    }

private:
    int times;
    bool visible = true;
};

class Wait : public Change {
public:
    using Change::Change;

protected:
    void update(Node&, double) override {}
};

class Instant : public Step {
public:
    explicit Instant(std::function<void(Node&)> act) : act(std::move(act)) {}
    double advance(Node& node, double dt, const bool&) override {
        guarded("an action", [&] { act(node); });
        return dt;
    }
    void rewind() override {}

private:
    std::function<void(Node&)> act;
};

class Sequence : public Step {
public:
    explicit Sequence(std::vector<Action> steps) : steps(std::move(steps)) { turnTo(0); }
    double advance(Node& node, double dt, const bool& stopped) override {
        for (; current; turnTo(next)) {
            dt = current->advance(node, dt, stopped);
            if (stopped || dt < 0) return unfinished;
        }
        return dt;
    }
    void rewind() override {
        turnTo(0);
        for (const Action& step : steps) step->rewind();
    }

private:
    void turnTo(std::size_t place) {
        current = place < steps.size() ? steps[place].get() : nullptr;
        next = place + 1;
    }

    Step* current;
    std::size_t next;
    std::vector<Action> steps;
};

class Together : public Step {
public:
    explicit Together(std::vector<Action> steps) : steps(std::move(steps)) { rewind(); }
    double advance(Node& node, double dt, const bool& stopped) override {
        double left = dt;
        for (std::size_t i = 0; i < steps.size(); ++i) {
            if (!open[i]) continue;
            const double rest = steps[i]->advance(node, dt, stopped);
            if (stopped) return unfinished;
            open[i] = rest < 0;
            left = std::min(left, rest);
        }
        return std::find(open.begin(), open.end(), true) == open.end() ? left : unfinished;
    }
    void rewind() override {
        open.assign(steps.size(), true);
        for (const Action& step : steps) step->rewind();
    }

private:
    std::vector<Action> steps;
    std::vector<bool> open;
};

class Repeat : public Step {
public:
    static constexpr int forEver = -1;
    Repeat(int count, Action step) : step(std::move(step)), count(count) {}
    double advance(Node& node, double dt, const bool& stopped) override {
        while (count == forEver || done < count) {
            const double left = step->advance(node, dt, stopped);
            if (stopped || left < 0) return unfinished;
            ++done;
            step->rewind();
            // Stops after a round that took no time, as such rounds would go on for ever within this frame.
            if (count == forEver && left >= dt) return unfinished;
            dt = left;
        }
        return dt;
    }
    void rewind() override {
        done = 0;
        step->rewind();
    }

private:
    Action step;
    int count, done = 0;
};

Action instant(std::function<void(Node&)> act) { return std::make_unique<Instant>(std::move(act)); }

}  // namespace

double Change::advance(Node& node, double dt, const bool&) {
    if (!begun) begin(node);
    begun = true;
    elapsed += dt;
    const bool ended = elapsed >= duration - tolerance;
    const double progress = ended ? 1 : elapsed / duration;
    update(node, curve ? curve(progress) : progress);
    return ended ? std::max(0.0, elapsed - duration) : unfinished;
}

TimedAction moveTo(double seconds, Vec2 position) { return std::make_unique<Move>(seconds, position, false); }
TimedAction moveBy(double seconds, Vec2 way) { return std::make_unique<Move>(seconds, way, true); }
TimedAction scaleTo(double seconds, double scale) { return scaleTo(seconds, scale, scale); }
TimedAction scaleTo(double seconds, double x, double y) { return std::make_unique<Scale>(seconds, Vec2{x, y}); }
TimedAction fadeTo(double seconds, double opacity) { return std::make_unique<Fade>(seconds, opacity); }
TimedAction blink(double seconds, int times) { return std::make_unique<Blink>(seconds, times); }
TimedAction delay(double seconds) { return std::make_unique<Wait>(seconds); }

Action place(Vec2 position) {
    return instant([position](Node& node) { node.setPosition(position); });
}
Action show() {
    return instant([](Node& node) { node.setVisible(true); });
}
Action hide() {
    return instant([](Node& node) { node.setVisible(false); });
}
Action remove() {
    return instant([](Node& node) { node.removeFromParent(); });
}
Action call(std::function<void()> callback) {
    return instant([callback = std::move(callback)](Node&) { callback(); });
}

Action sequence(std::vector<Action> steps) { return std::make_unique<Sequence>(std::move(steps)); }
Action together(std::vector<Action> steps) { return std::make_unique<Together>(std::move(steps)); }
Action times(int count, Action step) { return std::make_unique<Repeat>(std::max(count, 0), std::move(step)); }
Action forever(Action step) { return std::make_unique<Repeat>(Repeat::forEver, std::move(step)); }

TimedAction eased(double (*curve)(double), TimedAction action) {
    action->curve = curve;
    return action;
}

namespace {
constexpr double overshoot = 1.70158;
}
double backIn(double t) { return t * t * ((overshoot + 1) * t - overshoot); }
double backOut(double t) { return 1 + (t - 1) * (t - 1) * ((overshoot + 1) * (t - 1) + overshoot); }
double easeIn(double t) { return t * t; }
double easeOut(double t) { return t * (2 - t); }
double easeInOut(double t) { return t * t * (3 - 2 * t); }

ActionRunner::Handle ActionRunner::run(Node& node, Action action, std::function<void()> whenCutShort) {
    auto& runs = node.actionRuns();
    auto run = std::make_shared<Run>(Run{++last, std::move(action), std::move(whenCutShort)});
    // An action that begins in another action's callback takes its first step in the next frame, and moves in that step
    // already, so that chained moves flow.
    if (stepping) waitForNextPhase(*run);
    runs.list.push_back(std::move(run));
    if (!runs.listed) active.push_back(&node);
    runs.listed = true;
    return last;
}

void ActionRunner::finish(Node& node, Run& run, bool cutShort) {
    if (std::exchange(run.stopped, true)) return;
    auto& list = node.actionRuns().list;
    const auto place = std::ranges::find(list, &run, &std::shared_ptr<Run>::get);
    const std::shared_ptr<Run> held = std::move(*place);
    list.erase(place);
    if (stepping) retired.push_back(held);
    if (cutShort && run.whenCutShort) guarded("a cut-short action", std::exchange(run.whenCutShort, nullptr));
}

void ActionRunner::drop(Node& node) {
    const auto list = node.actionRuns().list;
    for (const auto& run : list) finish(node, *run, false);
}

void ActionRunner::stop(Node& node, Handle handle) {
    const auto list = node.actionRuns().list;
    for (const auto& run : list) {
        if (run->handle == handle) finish(node, *run, true);
    }
}

void ActionRunner::stopAll(Node& node) {
    const auto list = node.actionRuns().list;
    for (const auto& run : list) finish(node, *run, true);
}

void ActionRunner::nodeEntered(Node& node) {
    if (!stepping) return;
    for (const auto& run : node.actionRuns().list) {
        if (run->state == Run::fresh) waitForNextPhase(*run);
    }
}

void ActionRunner::waitForNextPhase(Run& run) const {
    run.state = Run::untimed;
    run.begunIn = phase;
}

void ActionRunner::forget(Node& node) {
    if (node.actionRuns().listed) std::replace(active.begin(), active.end(), &node, static_cast<Node*>(nullptr));
}

void ActionRunner::step(Node& node, double dt) {
    const auto& list = node.actionRuns().list;
    Run* const only = list.size() == 1 ? list.front().get() : nullptr;  // the usual case, which needs no copy
    if (!only) {
        stepped.clear();
        for (const auto& run : list) stepped.push_back(run.get());
    }
    for (Run* run : only ? std::span(&only, 1) : std::span<Run* const>(stepped)) {
        if (run->stopped || run->begunIn == phase) continue;
        double time = dt;
        if (run->state == Run::fresh) {
            time = 0;
            run->state = Run::untimed;
        } else if (run->state == Run::untimed) {
            // Building a heavy popup makes for a long frame. That frame must not use up the popup's opening effect.
            time = std::min(dt, 1.0 / 30);
            run->state = Run::timed;
        }
        if (run->action->advance(node, time, run->stopped) >= 0) finish(node, *run, false);
        if (!node.isRunning()) return;
    }
}

void ActionRunner::step(double dt) {
    stepping = true;
    ++phase;
    // Nodes that get their first action meanwhile are appended and wait for the next frame. A node lives at least to
    // the end of the frame, so the pointers hold.
    for (std::size_t i = 0, count = active.size(); i < count; ++i) {
        Node* node = active[i];
        if (node && node->isRunning() && !node->isPaused()) step(*node, dt);
        while (!retired.empty()) {
            const auto last = std::move(retired.back());  // destroying it may end further runs
            retired.pop_back();
        }
    }
    stepping = false;
    std::erase_if(active, [](Node* node) {
        if (!node) return true;
        auto& runs = node->actionRuns();
        if (runs.list.empty()) runs.listed = false;
        return !runs.listed;
    });
}

}  // namespace engine
