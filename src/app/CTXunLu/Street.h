#pragma once

#include <deque>
#include <map>
#include <span>
#include <vector>

#include "app/CTXunLu/Customer.h"

class DiningRoom;

// The street before a restaurant. Parties come along it, line up at the door, and go in or walk on; who leaves the
// restaurant walks home over it. Who comes and who may enter is for the restaurant to say: the player's or a friend's.
//
// The street owns the parties, those inside too, so whenever they go it closes its dining room first.
class Street {
public:
    using Path = CTPersonNode::Path;
    struct Loop {
        Path path;    // past the room, from one end of the street to the other
        Path pathGo;  // from there to the door
    };

    // The room has to outlive it.
    explicit Street(DiningRoom& room) : room(room) {}
    virtual ~Street();

    // The map on which all this happens.
    void init(engine::Node& map);
    // The ways follow the size of the room.
    void initMapOutPath();
    // From the door, or from the cell inside it.
    void goHome(Customer& guest);

    bool isOpen() const { return static_cast<bool>(clock); }
    const std::map<int, GuestTeam>& teams() const { return GukeTeamData; }
    Customer* findGuest(int id);
    std::vector<Customer*> everybody();

protected:
    // Empties the street, and then calls `tick` in this rhythm. False without a map.
    bool openStreet(double period, std::function<void()> tick);
    // Nobody hears of the parties that go with it.
    void closeStreet();

    DiningRoom& room;

    std::deque<Loop> Path_Table;  // the free ones
    // Its members set out one after another; with the last one the loop is free again. Ids run on from `group_id`.
    GuestTeam& spawn(std::span<const wire::CustomerRecord> records, const Loop& loop);

    // ---- what the restaurant decides ----
    virtual double stepTime() const = 0;
    // He stands in line: claims a seat for him, or answers the bubble with which he walks on.
    virtual GuestBubble admit(Customer& guest) = 0;
    // He has a seat and stands in the door.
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

// Seconds after which the member of this place sets out, or gets up: a party goes in single file.
inline double delayOfMember(int place) { return 0.1 + 0.5 * place; }
