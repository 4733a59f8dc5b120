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
// happens at the desk is for the restaurant to say.
//
// The player may move furniture meanwhile. Who finds no way waits until there is one.
class DiningRoom {
public:
    virtual ~DiningRoom();

    void init(engine::Node& map);
    // Nothing is left of the staff, the dishes and the seated guests.
    void CloseSearch();
    bool isOpen() const { return static_cast<bool>(clock); }
    // Whether guests are inside, whose murmur can be heard.
    bool checkSonForSound() const { return Has_Son_Num > 0; }
    // Brings the figures of the staff in line with who works here, and with what they wear.
    void UpdataHeroTeam();

    // ---- for the street ----
    // Takes a table for his party, unless it has one. The cell of his seat; nothing when all are taken.
    std::optional<TilePoint> AllocationSitPos(Customer& guest);
    // He stands in the door, and has a seat.
    void addGukeData(Customer& guest);
    // He won't come in after all: his party does without him.
    void giveUpSeat(Customer& guest);

    const std::deque<TableSlot>& tables() const { return Table_Sit_Data; }
    // Manager, chefs and waiters.
    std::vector<CTPersonNode*> staffFigures() const;

protected:
    // With what the check of the layout has found; without it there is neither a table nor staff.
    void openRoom(const CTAdornDataModule::OnAdorn_Data* found);
    // Until it opens anew, nobody is led in, cooks or serves.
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
    // He stands beside the table, as the first (0), second ... of his party. Lead him on with the three below.
    virtual void hasRisen(Customer& guest, int turn) = 0;

    // To the cell before the cash desk, or so many short of it; there he is `paying`.
    void goToDesk(Customer& guest, int placesBehind, std::function<void()> arrived);
    // Out of the door and home, behind his leader if that one is on his way.
    void leave(Customer& guest);
    // Somebody has no place to stand.
    bool lacksWaiter() const { return FuwuSonTab.size() < staffOf(WAITER).size(); }
    bool hasCashier() const { return static_cast<bool>(cashier); }

    static constexpr double retryTime = 0.5;

private:
    using Path = CTPersonNode::Path;
    using FindWay = std::function<std::optional<Path>(TilePoint start)>;

    // One dish, from the order to the table.
    struct CookTask {
        Customer* guest = nullptr;
        std::size_t CookIndex = 0, PutIndex = 0;  // the stove, and the place on it
    };
    struct Plate {
        bool taken = false;                // from the moment a chef begins
        engine::Ref<engine::Node> menuSp;  // once it is ready
    };
    struct CookSlot {
        engine::Ref<CTPropNode> stove;
        std::vector<Plate> Put_Menu_Tab;
        engine::Ref<CTPersonNode> node;  // the chef, if it has one
        std::optional<CookTask> Task;
        engine::Ref<engine::Node> cooking;  // its timer: a stove that is turned does not spoil the dish
    };
    struct WaiterSlot {
        engine::Ref<CTPersonNode> node;
        std::size_t home = 0;  // the stove at which he rests
        TilePoint InitPoint;
        enum { idle, fetching, carrying, returning } state = idle;
        CookTask Cook_Task;  // while he fetches or carries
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
    std::vector<CookSlot> CookSonTab;  // one a stove, the largest first
    std::list<WaiterSlot> FuwuSonTab;

    std::deque<Customer*> Guke_All_Data;   // in the door
    std::vector<Customer*> GukeSonForTab;  // seated
    std::deque<CookTask> CookTaskList, FuwuTaskList;
    int Has_Son_Num = 0;
};
