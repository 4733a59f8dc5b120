#pragma once

#include <deque>
#include <functional>

// Items that the player gives away. A tap gives one at once; a held finger counts off one after another, and gives them
// when it is lifted. The player needn't wait for the server's replies. The screen calls answered() for each reply, and
// then redraws itself.
class Handout {
public:
    using Send = std::function<void(int prop_id, int count)>;
    explicit Handout(Send send) : send(std::move(send)) {}

    void tap(int prop_id);
    void countOff(int prop_id);
    void takeBack() { held = {}; }  // what the finger has counted off
    int lift();                     // returns how many the finger has given
    void answered();

    int countedOff() const { return held.count; }
    // Returns how many of an item are counted off or given, but not answered yet. `shown` leaves out the tapped ones,
    // since the screen shows a tapped item as given only when the reply comes.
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
