#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Action.h"
#include "engine/scene/Dispatcher.h"
#include "engine/scene/Keyboard.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"

namespace engine {

// One frame after another, and what every node reaches through it. One lives at a time; everything runs on its thread.
//
// Order within a frame: messages and answers from outside; touches, keys and text; timers; actions; animations; what
// was asked for at its end; freeing of removed nodes. Drawing comes last, so what a tap starts shows in the same
// picture.
class Loop {
public:
    explicit Loop(Size screen = {1200, 800});
    ~Loop();
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;

    static Loop* current();

    // Settled once: it does not change while the game runs.
    Size screenSize() const { return screen; }

    Node* scene() const { return running.get(); }
    // The new scene is already the running one when the old one leaves.
    void enterScene(const Ref<Node>& scene);
    bool inTransition() const { return false; }

    // Called at the start of every frame: connections, HTTP and sound ask for news here.
    void eachFrameFirst(std::function<void(double dt)> poll) { polls.push_back(std::move(poll)); }
    // Called once, at the end of this frame: restarts and reloads drop what the caller stands in.
    void atFrameEnd(std::function<void()> task) { tasks.push_back(std::move(task)); }
    // Called at the end of every frame, e.g. to write what changed.
    void eachFrameLast(std::function<void()> flush) { flushes.push_back(std::move(flush)); }

    // `input` hands in what the window reported. `dt` is at most a second; `real` also counts time asleep.
    void step(double dt, double real, const std::function<void()>& input = nullptr);
    void step(double dt) { step(dt, dt); }
    // Steps frames of 1/60 s, as tests and pictures do.
    void advance(double seconds);
    void draw(Renderer& renderer);
    double time() const { return clock; }

    // Drops the scene, timers, touches and tasks without any notice, for a restart of the whole game.
    void clear();

    void end() { ended = true; }
    bool hasEnded() const { return ended; }

    Scheduler scheduler;
    ActionRunner actions;
    Dispatcher dispatcher;
    Keyboard keyboard;

    // Nodes whose animate() is called each frame while they stand in the running scene, hidden or not.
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
