#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Action.h"
#include "engine/scene/Dispatcher.h"
#include "engine/scene/Keyboard.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"

namespace engine {

// Runs the game frame by frame, and holds what every node uses: timers, actions, touches and the keyboard. Only one
// exists at a time, and everything runs on its thread.
//
// Order within a frame: messages and answers from outside; touches, keys and text; timers; actions; animations;
// callbacks for the end of the frame; freeing of removed nodes. Drawing comes last, so what a tap starts shows in the
// same picture.
class Loop {
public:
    explicit Loop(Size screen = {1200, 800});
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    static Loop* current();

    // The size does not change while the game runs.
    Size screenSize() const { return screen; }

    Node* scene() const { return running.get(); }
    // Replaces the scene. When the old scene leaves, scene() already returns the new one.
    void enterScene(const Ref<Node>& scene);
    bool inTransition() const { return false; }

    // Registers a function to call at the start of every frame. Connections, HTTP and sound check for news there.
    void eachFrameFirst(std::function<void(double dt)> poll) { polls.push_back(std::move(poll)); }
    // Registers a task to run once, at the end of this frame. Restarts and reloads need this, as they destroy the
    // screen that asks for them.
    void atFrameEnd(std::function<void()> task) { tasks.push_back(std::move(task)); }
    // Registers a function to call at the end of every frame, e.g. to save what has changed.
    void eachFrameLast(std::function<void()> flush) { flushes.push_back(std::move(flush)); }

    // Runs one frame. `input` passes on the window's events. `dt` is the time since the last frame, but at most a
    // second. `real` is the whole time, including any that the device slept.
    void step(double dt, double real, const std::function<void()>& input = nullptr);
    void step(double dt) { step(dt, dt); }
    // Runs frames of 1/60 s, for tests and screenshots.
    void advance(double seconds);
    void draw(Renderer& renderer);
    double time() const { return clock; }

    // Drops the scene, timers, touches and tasks without calling their handlers, for a restart of the whole game.
    void clear();

    void end() { ended = true; }
    bool hasEnded() const { return ended; }

    Scheduler scheduler;
    ActionRunner actions;
    Dispatcher dispatcher;
    Keyboard keyboard;

    // Calls the node's animate() in each frame while the node is in the running scene, hidden or not.
    void startAnimating(Node& node);
    void stopAnimating(Node& node);
    void forget(Node& node);

private:
    struct Animated {
        Node* node;
        bool fresh;
    };
    void animate(double dt);

    Size screen;
    Ref<Node> running;
    std::vector<Animated> animated;
    std::vector<std::function<void(double)>> polls;
    std::vector<std::function<void()>> tasks, flushes;
    double clock = 0;
    bool ended = false;
};

}  // namespace engine
