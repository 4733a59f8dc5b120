#pragma once

#include <deque>
#include <map>
#include <span>
#include <vector>

#include "app/CTXunLu/Customer.h"

class DiningRoom;

// The street in front of a restaurant. Parties come along it, line up at the door, and go in or walk on; guests who
// leave the restaurant walk home along it. Who comes and who may enter is up to the derived class: the restaurant is
// the player's or a friend's.
//
// The street owns all parties, even those inside. So before it removes them, it closes its dining room.
class Street {
public:
    using Path = CTPersonNode::Path;
    struct Loop {
        Path path;    // past the room, from one end of the street to the other
        Path pathGo;  // from a cell of `path` to the door
    };

    // The room has to outlive the street.
    explicit Street(DiningRoom& room) : room(room) {}
    virtual ~Street();

    // Sets the map on which the guests walk.
    void init(engine::Node& map);
    // Lays out the paths, which depend on the size of the room.
    void initMapOutPath();
    // Sends the guest home, from the door or from the cell inside it.
    void goHome(Customer& guest);

    bool isOpen() const { return static_cast<bool>(clock); }
    const std::map<int, GuestTeam>& teams() const { return GukeTeamData; }
    Customer* findGuest(int id);
    std::vector<Customer*> everybody();

protected:
    // Opens the street without guests, and calls `tick` every `period` seconds. Returns false if there is no map.
    bool openStreet(double period, std::function<void()> tick);
    // Removes all parties without calling teamIsGone().
    void closeStreet();

    DiningRoom& room;

    std::deque<Loop> Path_Table;  // the free loops
    // Adds a party. Its members set out one after another; once the last one has, the loop is free again. The leader's
    // id must be `group_id`, and the others' ids must follow it without a gap.
    GuestTeam& spawn(std::span<const wire::CustomerRecord> records, const Loop& loop);

    // ---- what the restaurant decides ----
    virtual double stepTime() const = 0;
    // Called when the guest stands in line. Claims a seat for him, or returns the bubble with which he walks on.
    virtual GuestBubble admit(Customer& guest) = 0;
    // Called when the guest has a seat and stands in the door.
    virtual void enter(Customer& guest) = 0;
    virtual void teamIsGone(const GuestTeam&) {}

private:
    void initGoCTPath();
    void initGoBackPath();
    void WalkActionToMapOut(Customer& guest, const Loop& loop);
    void decide(Customer& guest, const Loop& loop, std::size_t stop, std::size_t corner);
    void walkAway(Customer& guest, Path path);
    void vanish(Customer& guest);

    engine::Weak<engine::Node> TileMapUI;
    engine::Ref<engine::Node> clock;  // on the map while the street is open
    std::vector<Path> GoHome_Path_Table;
    std::map<int, GuestTeam> GukeTeamData;  // by group_id
};

// Returns how many seconds a party's member waits before he sets out or gets up, so that the party walks in single
// file. The first member's `place` is 0.
inline double delayOfMember(int place) { return 0.1 + 0.5 * place; }
