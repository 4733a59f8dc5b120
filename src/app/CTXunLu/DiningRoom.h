#pragma once

#include <deque>
#include <functional>
#include <list>
#include <optional>
#include <vector>

#include "app/CTAdorn/CTPropNode.h"
#include "app/CTXunLu/Customer.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTAdornData.h"

class Street;

struct TableSlot {
    engine::Ref<CTPropNode> node;
    int index = 0;  // group_id of the party that holds it; 0 = free
};

// The inside of a restaurant, the player's or a friend's: guests are led to their table and order, chefs cook, waiters
// serve, and a party that has eaten goes to the cash desk. How long things take, what the guests think of it and what
// happens at the desk is up to the derived class.
//
// The player may move furniture meanwhile. A figure that finds no way waits until there is one.
class DiningRoom {
public:
    virtual ~DiningRoom();

    void init(engine::Node& map);
    // Closes the room, and removes the staff, the dishes and the seated guests.
    void CloseSearch();
    bool isOpen() const { return static_cast<bool>(clock); }
    // Whether guests are inside. If so, their murmur can be heard.
    bool checkSonForSound() const { return Has_Son_Num > 0; }
    // Updates the figures of the staff after employees, their jobs or their skins have changed.
    void UpdataHeroTeam();

    // ---- for the street ----
    // Takes a table for the guest's party, unless it has one. Returns the cell of his seat; nothing if all tables are
    // taken.
    std::optional<TilePoint> AllocationSitPos(Customer& guest);
    // Lets in a guest who stands in the door and has a seat.
    void addGukeData(Customer& guest);
    // Gives up the seat of a guest who won't come in after all. His party goes on without him.
    void giveUpSeat(Customer& guest);

    const std::deque<TableSlot>& tables() const { return Table_Sit_Data; }
    // Returns the figures of the manager, the chefs and the waiters.
    std::vector<CTPersonNode*> staffFigures() const;

protected:
    // Opens the room with the furniture that the check of the layout has found. If `found` is null, there are neither
    // tables nor staff.
    void openRoom(const CTAdornDataModule::OnAdorn_Data* found);
    // Stops all work until the room opens again: no guest is led in, and nobody cooks or serves.
    void standStill();

    // ---- what the restaurant decides ----
    virtual Street& street() = 0;
    virtual std::vector<Employee> staffOf(int job) const = 0;
    virtual double guestStepTime() const = 0;
    virtual double staffStepTime(Employee waiter) const = 0;
    virtual double getCookTime(Employee chef, int menu_id) const = 0;
    virtual double getEatTime(Employee waiter) const = 0;

    struct Mood {
        double patience;  // seconds
        bool comfortable;
    };
    virtual Mood hasOrdered(Customer& guest) = 0;
    virtual void hasLostPatience(Customer&) {}
    virtual void isServed(Customer&) {}
    virtual void hasEaten(Customer&) {}
    // Called when the guest has got up from the table. `turn`: how many of his party got up before him. The derived
    // class leads him on with goToDesk() or leave().
    virtual void hasRisen(Customer& guest, int turn) = 0;

    // Leads the guest to the cash desk, where he is `paying`. He stops `placesBehind` cells short of the cell in front
    // of it.
    void goToDesk(Customer& guest, int placesBehind, std::function<void()> arrived);
    // Sends the guest out of the door and home. If the leader of his party has set out already, the guest takes the
    // same way.
    void leave(Customer& guest);
    // Whether some waiter has no figure yet, because there was no place for him to stand.
    bool lacksWaiter() const { return FuwuSonTab.size() < staffOf(WAITER).size(); }
    bool hasCashier() const { return static_cast<bool>(cashier); }

    static constexpr double retryTime = 0.5;

private:
    using Path = CTPersonNode::Path;
    using FindWay = std::function<std::optional<Path>(TilePoint start)>;

    // A dish that was ordered, until it is on the table.
    struct CookTask {
        Customer* guest = nullptr;
        std::size_t CookIndex = 0, PutIndex = 0;  // the stove, and the place on it
    };
    struct Plate {
        bool taken = false;                // from the moment a chef begins
        engine::Ref<engine::Node> menuSp;  // the dish, once it is ready
    };
    struct CookSlot {
        engine::Ref<CTPropNode> stove;
        std::vector<Plate> Put_Menu_Tab;
        engine::Ref<CTPersonNode> node;  // the chef at this stove, if any
        std::optional<CookTask> Task;
        engine::Ref<engine::Node> cooking;  // runs the dish's timer, so that turning the stove doesn't spoil it
    };
    struct WaiterSlot {
        engine::Ref<CTPersonNode> node;
        std::size_t home = 0;  // the stove at which he rests
        TilePoint InitPoint;
        enum { idle, fetching, carrying, returning } state = idle;
        CookTask Cook_Task;  // the dish that he fetches or carries
    };

    // ---- DiningRoom.cpp: the guests ----
    void tick();
    void leadToTable(Customer& guest);
    void createSitGukeHero(Customer& guest);
    void seat(Customer& guest);
    void playGukeForEat(Customer& guest, double seconds);
    void lookAfter(GuestTeam& team);
    void CheckTableIndex(const GuestTeam& team);
    void eatEndTeamGoPay(GuestTeam& team);
    void rise(Customer& guest, int turn);
    void clearSeat(Customer& guest);
    void followFurniture();

    TableSlot* tableOf(const GuestTeam& team);
    int seatsFor(const GuestTeam& team) const;
    std::optional<Path> ReckonGukePath(TilePoint start, TilePoint goal) const;
    std::optional<Path> getNearPath(TilePoint start, const CTPropNode& furniture) const;
    void walk(CTPersonNode& figure, const char* pose, double stepTime, FindWay findWay, std::function<void()> arrived,
              int retries = 0);
    std::optional<Path> slipThrough(TilePoint here, const FindWay& findWay) const;
    static engine::Ref<engine::Node> dishOf(const Customer& guest);
    static bool hang(const engine::Ref<engine::Node>& node, const engine::Weak<engine::Node>& place);

    // ---- DiningRoomStaff.cpp ----
    void placeCashier();
    void placeChefs();
    void placeWaiters();
    bool addWaiter(Employee employee);
    bool standsInLine(TilePoint cell) const;
    void dismiss(CookSlot& slot);
    void dismiss(WaiterSlot& slot);
    void postStaff();
    void CheckCookEnabled();
    void finishCooking(CookSlot& slot);
    void CheckFuwuEnabled();
    void carry(WaiterSlot& waiter);
    void goRest(WaiterSlot& waiter);

    engine::Weak<engine::Node> TileMapUI;
    engine::Ref<engine::Node> clock;  // on the map while the room is open
    TilePoint Door_point;
    TilePoint entry() const { return Door_point - TilePoint{1, 0}; }

    std::deque<TableSlot> Table_Sit_Data;
    engine::Ref<CTPropNode> desk;
    engine::Ref<CTPersonNode> cashier;
    std::vector<CookSlot> CookSonTab;  // one per stove, the largest first
    std::list<WaiterSlot> FuwuSonTab;

    std::deque<Customer*> Guke_All_Data;   // in the door
    std::vector<Customer*> GukeSonForTab;  // seated
    std::deque<CookTask> CookTaskList, FuwuTaskList;
    int Has_Son_Num = 0;
};
