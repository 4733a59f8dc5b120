#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

class Node;

// What a node does over time: moves, fades, waits, calls.
//
//     node.run(sequence(eased(backOut, scaleTo(0.3, 1)), call([this] { opened(); })));
class Step {
public:
    static constexpr double unfinished = -1;

    virtual ~Step() = default;
    // Advances by `dt` seconds. Returns the time left over if the step has ended, else `unfinished`.
    virtual double advance(Node& node, double dt, const bool& stopped) = 0;
    // Resets the step, so that it can run again.
    virtual void rewind() = 0;
};
using Action = std::unique_ptr<Step>;

// A change that goes from 0 to 1 within its duration, along a curve.
class Change : public Step {
public:
    explicit Change(double duration) : duration(duration) {}
    double advance(Node& node, double dt, const bool& stopped) override;
    void rewind() override { elapsed = 0, begun = false; }

    double (*curve)(double) = nullptr;

protected:
    virtual void begin(Node&) {}
    virtual void update(Node& node, double progress) = 0;

private:
    double duration;
    double elapsed = 0;
    bool begun = false;
};
using TimedAction = std::unique_ptr<Change>;

TimedAction moveTo(double seconds, Vec2 position);
TimedAction moveBy(double seconds, Vec2 way);
TimedAction scaleTo(double seconds, double scale);
TimedAction scaleTo(double seconds, double x, double y);
TimedAction fadeTo(double seconds, double opacity);
TimedAction blink(double seconds, int times);
TimedAction delay(double seconds);
Action place(Vec2 position);
Action show();
Action hide();
Action remove();
Action call(std::function<void()> callback);

Action sequence(std::vector<Action> steps);
Action together(std::vector<Action> steps);
Action times(int count, Action step);
Action forever(Action step);

template <class... Steps>
std::vector<Action> listOf(Steps&&... steps) {
    std::vector<Action> list;
    list.reserve(sizeof...(steps));
    (list.push_back(std::forward<Steps>(steps)), ...);
    return list;
}
template <class... Steps>
requires(sizeof...(Steps) > 1)
Action sequence(Steps&&... steps) {
    return sequence(listOf(std::forward<Steps>(steps)...));
}
template <class... Steps>
requires(sizeof...(Steps) > 1)
Action together(Steps&&... steps) {
    return together(listOf(std::forward<Steps>(steps)...));
}

TimedAction eased(double (*curve)(double), TimedAction action);
double backOut(double t);  // overshoots a little and settles
double backIn(double t);   // pulls back a little first
double easeOut(double t);
double easeIn(double t);
double easeInOut(double t);

// Steps the actions of all nodes, once a frame.
class ActionRunner {
public:
    using Handle = std::uint64_t;
    static constexpr Handle none = 0;

    Handle run(Node& node, Action action, std::function<void()> whenCutShort);
    void stop(Node& node, Handle handle);
    void stopAll(Node& node);

    void step(double dt);
    void nodeEntered(Node& node);
    void forget(Node& node);
    void drop(Node& node);  // ends its actions without calling `whenCutShort`

    struct Run {
        Handle handle;
        Action action;
        std::function<void()> whenCutShort;
        enum { fresh, untimed, timed } state = fresh;
        std::uint64_t begunIn = 0;  // the step() call in which it began, if any; it first moves in the next one
        bool stopped = false;
    };
    // The actions of one node, which holds this list.
    struct Runs {
        std::vector<std::shared_ptr<Run>> list;
        bool listed = false;  // the node is in the runner's `active`
    };

private:
    void step(Node& node, double dt);
    void waitForNextPhase(Run& run) const;
    void finish(Node& node, Run& run, bool cutShort);

    std::vector<Node*> active;
    // While a node is stepped, `stepped` is a copy of its runs. `retired` holds the runs that have ended since, as
    // their callbacks may still be running.
    std::vector<Run*> stepped;
    std::vector<std::shared_ptr<Run>> retired;
    bool stepping = false;
    std::uint64_t phase = 0;
    Handle last = none;
};

}  // namespace engine
