#pragma once

#include <deque>
#include <functional>

#include "app/QvEventCenter/QvEventCenter.h"
#include "engine/scene/Node.h"

// What a finger changes step by step is shown at once, and goes to the server as one request when the finger has
// rested. It goes sooner when its node leaves the screen, or the player puts the game away. The request must not keep
// the player waiting, or the next taps would be lost to its answer.
class FingerRest {
public:
    FingerRest(engine::Node& node, std::function<void()> send);
    FingerRest(const FingerRest&) = delete;

    void begin();     // the finger has been lifted, and has changed something
    void breakOff();  // it is down again: what was changed waits on
    void end();       // sends what waits, if anything does
    void drop();
    bool isWaiting() const { return waits; }

private:
    void stopTimer();

    engine::Node& node;
    std::function<void()> send;
    engine::Scheduler::Handle timer = engine::Scheduler::none;
    bool waits = false;
    Listening events;
};

// Items that are given away piece by piece, with quick taps or a held finger.
//
//     Handout treats{*this, [this](int prop_id, int count) { requests::useOnPet(prop_id, pet_id, count, false); }};
//
// The screen shows what it owns without those that are `given`, calls `answered` with each reply, and draws itself
// anew.
class Handout {
public:
    Handout(engine::Node& screen, std::function<void(int prop_id, int count)> send);

    void press();           // the finger is down
    void add(int prop_id);  // one piece more; of another item than before, which goes first
    void takeBack();        // what this press has added
    void lift();
    void sendNow() { rest.end(); }
    void answered();

    int addedByPress() const { return added; }
    // Counted off, and not answered by the server yet.
    int given(int prop_id) const;

private:
    struct Batch {
        int prop_id = 0, count = 0;
    };

    std::function<void(int, int)> send;
    Batch counted;
    std::deque<Batch> sent;
    int added = 0;
    FingerRest rest;
};
