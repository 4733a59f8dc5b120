#pragma once

#include <deque>
#include <functional>

// Items that are given away: a tap gives one at once, a held finger counts off one after another and gives them when it
// is lifted. Nobody waits for the answers. The screen calls `answered` with each, and draws itself anew.
class Handout {
public:
    using Send = std::function<void(int prop_id, int count)>;
    explicit Handout(Send send) : send(std::move(send)) {}

    void tap(int prop_id);
    void countOff(int prop_id);
    void takeBack() { held = {}; }  // what the finger has counted off
    int lift();                     // answers how many it was
    void answered();

    int countedOff() const { return held.count; }
    // Not answered yet. What a finger counts off is shown at once, a tap with its answer.
    enum Which { all, shown };
    int given(int prop_id, Which which = all) const;

private:
    struct Batch {
        int prop_id = 0, count = 0;
        bool byTap = false;
    };
    void give(Batch batch);

    Send send;
    Batch held;
    std::deque<Batch> sent;
};
