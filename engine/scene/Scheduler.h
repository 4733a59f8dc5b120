#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Node;

// Timers, called once a frame at most. A handle is never used twice, so cancelling an old one does nothing.
class Scheduler {
public:
    using Handle = std::uint64_t;
    using Callback = std::function<void()>;
    static constexpr Handle none = 0;

    // Timers that belong to no node. They survive scene changes.
    Handle every(double period, Callback callback) { return add(nullptr, period, true, std::move(callback)); }
    Handle after(double delay, Callback callback) { return add(nullptr, delay, false, std::move(callback)); }
    Handle eachFrame(std::function<void(double dt)> callback);

    // Timers that belong to a node. They end with the node, wait while it isn't in the running scene, and run on while
    // it is hidden.
    Handle every(Node& owner, double period, Callback callback) {
        return add(&owner, period, true, std::move(callback));
    }
    Handle after(Node& owner, double delay, Callback callback) {
        return add(&owner, delay, false, std::move(callback));
    }
    Handle eachFrame(Node& owner, std::function<void(double dt)> callback);

    void cancel(Handle handle);
    void cancelAllOf(const Node& owner);
    void cancelAll();
    bool runs(Handle handle) const;

    void beginFrame() { ++frame; }
    // `dt` is the frame time; `real` also counts the time that the device slept.
    void step(double dt, double real);
    void ownerEntered(const Node& owner);

private:
    struct Timer {
        Handle handle;
        const Node* owner;
        double period;
        bool repeats;
        std::function<void(double dt)> callback;
        std::uint64_t begunIn;  // the frame it began in, which does not count
        double waited = 0;
        bool cancelled = false;
    };

    Handle add(Node* owner, double period, bool repeats, Callback callback);
    Handle add(Node* owner, double period, bool repeats, std::function<void(double)> callback);
    bool isDue(Timer& timer, double dt, double real) const;
    Timer* find(Handle handle) const;

    std::vector<std::shared_ptr<Timer>> timers;  // in the order they began
    std::uint64_t frame = 0;
    Handle last = none;
};

}  // namespace engine
