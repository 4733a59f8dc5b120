#include "app/CTXunLu/DiningRoom.h"

#include <algorithm>

#include "app/CTXunLu/Street.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/IconPath.h"
#include "app/MapTile/MainMapListener.h"
#include "app/public/QvSound.h"

using namespace engine;

namespace {

constexpr double judgingSeat = 1.2, awaitingDish = 2.3;  // seconds after sitting down
constexpr double dishScale = 0.5;
constexpr int mostRetries = 20;  // before a figure without a way is put elsewhere: see slipThrough()

Ref<CTPropNode> furnitureOf(const std::shared_ptr<PropInfoItem>& item) {
    return static_cast<CTPropNode*>(item->node.get());
}

const AdornSeat& seatOf(const Customer& guest, const CTPropNode& table) { return table.SitTab.at(guest.place()); }

}  // namespace

DiningRoom::~DiningRoom() { CloseSearch(); }

void DiningRoom::init(Node& map) {
    CloseSearch();
    TileMapUI = &map;
}

// ---- opening and closing ----

void DiningRoom::openRoom(const CTAdornDataModule::OnAdorn_Data* found) {
    CloseSearch();
    if (!TileMapUI) return;
    Door_point = CTWallData->setDoorPosForMe();
    TileMapUI->addChild(clock = make<Node>());
    clock->eachFrame([this](double) { tick(); });
    clock->every(retryTime, [this] {
        if (lacksWaiter()) placeWaiters();
    });
    if (!found) return;
    A_star->LocalCacheToOfficial();  // keeps the ways that the check of the layout has found
    for (const auto& table : found->tables) Table_Sit_Data.push_front({furnitureOf(table)});
    for (const auto& stove : found->stoves) {
        CookSlot& slot = CookSonTab.emplace_back();
        slot.stove = furnitureOf(stove);
        slot.Put_Menu_Tab.resize(slot.stove->SitTab.size());
    }
    if (!found->checkouts.empty()) desk = furnitureOf(found->checkouts.front());
    UpdataHeroTeam();
}

void DiningRoom::standStill() {
    if (clock) clock->pause();
}

void DiningRoom::CloseSearch() {
    if (!clock) return;
    std::exchange(clock, nullptr)->removeFromParent();
    for (CTPersonNode* figure : staffFigures()) figure->removeFromParent();
    for (const CookSlot& slot : CookSonTab) {
        for (const Plate& plate : slot.Put_Menu_Tab)
            if (plate.menuSp) plate.menuSp->removeFromParent();
    }
    while (!GukeSonForTab.empty()) clearSeat(*GukeSonForTab.back());
    Table_Sit_Data.clear();
    desk = nullptr;
    cashier = nullptr;
    CookSonTab.clear();
    FuwuSonTab.clear();
    Guke_All_Data.clear();
    CookTaskList.clear();
    FuwuTaskList.clear();
    Has_Son_Num = 0;
}

// At most one guest, one chef and one waiter are sent off in a frame, so that a crowd never slows it down.
void DiningRoom::tick() {
    followFurniture();
    if (!Guke_All_Data.empty()) {
        Customer& first = *Guke_All_Data.front();
        Guke_All_Data.pop_front();
        leadToTable(first);
    }
    CheckCookEnabled();
    CheckFuwuEnabled();
    if (checkSonForSound() && MainMapListener->getMapScale() >= QvSoundModule::closeBy) {
        QvSound->playMapScaleSound();
    } else {
        QvSound->clearMapScaleSound();
    }
}

// ---- tables ----

// Returns the party's table. Null before the party has one, and once all its members have got up.
TableSlot* DiningRoom::tableOf(const GuestTeam& team) {
    const auto held = std::ranges::find(Table_Sit_Data, team.group_id(), &TableSlot::index);
    return held == Table_Sit_Data.end() ? nullptr : &*held;
}

// Returns the size of the table that the party takes: the smallest in the room with enough seats, free or not. 0 if
// there is none.
int DiningRoom::seatsFor(const GuestTeam& team) const {
    int seats = 0;
    for (const TableSlot& table : Table_Sit_Data) {
        const int size = table.node->size_type;
        if (size >= team.team_num() && table.node->isRunning() && (!seats || size < seats)) seats = size;
    }
    return seats;
}

std::optional<TilePoint> DiningRoom::AllocationSitPos(Customer& guest) {
    if (const TableSlot* own = tableOf(guest.team)) return own->node->getSitPosToMap(guest.seat());
    const int seats = seatsFor(guest.team);
    const auto free = std::ranges::find_if(Table_Sit_Data, [&](const TableSlot& table) {
        return table.index == 0 && table.node->size_type == seats && table.node->isRunning();
    });
    if (free == Table_Sit_Data.end()) return std::nullopt;
    free->index = guest.team.group_id();
    return free->node->getSitPosToMap(guest.seat());
}

void DiningRoom::giveUpSeat(Customer& guest) {
    guest.stage = Customer::leaving;
    lookAfter(guest.team);
}

// Called for each member of a party, once he has eaten or won't come in. After the last one, the party goes to pay.
void DiningRoom::lookAfter(GuestTeam& team) {
    if (team.anyIs(Customer::street, Customer::eating)) return;
    eatEndTeamGoPay(team);
    CheckTableIndex(team);
}

// Frees the table as soon as nobody in the party needs it any more.
void DiningRoom::CheckTableIndex(const GuestTeam& team) {
    if (team.anyIs(Customer::street, Customer::finished)) return;
    if (TableSlot* table = tableOf(team)) table->index = 0;
}

// ---- a guest's visit ----

void DiningRoom::addGukeData(Customer& guest) {
    guest.stage = Customer::entering;
    Guke_All_Data.push_back(&guest);
}

void DiningRoom::leadToTable(Customer& guest) {
    ++Has_Son_Num;
    walk(
        *guest.walker, "walk", guestStepTime(),
        [this, &guest](TilePoint start) { return getNearPath(start, *tableOf(guest.team)->node); },
        [this, &guest] { createSitGukeHero(guest); });
}

void DiningRoom::createSitGukeHero(Customer& guest) {
    CTPersonNode& walker = *guest.walker;
    guest.stage = Customer::ordered;
    walker.setLastActionToOn("stand");
    walker.setVisible(false);
    guest.sitter = make<CTPersonNode>(guest);
    seat(guest);
    GukeSonForTab.push_back(&guest);
    CookTaskList.push_back({&guest});

    const Mood mood = hasOrdered(guest);
    const auto whileWaiting = [&](double seconds, auto act) {
        walker.after(seconds, [&guest, act] {
            if (guest.stage == Customer::ordered) act();
        });
    };
    guest.sitter->showQiPaoUI(GuestBubble::ordering);
    whileWaiting(judgingSeat, [&guest, mood] {
        guest.sitter->showQiPaoUI(mood.comfortable ? GuestBubble::comfortGood : GuestBubble::comfortBad);
    });
    whileWaiting(awaitingDish, [&guest] { guest.sitter->showQiPaoUI(GuestBubble::waiting); });
    whileWaiting(mood.patience, [this, &guest] {
        guest.sitter->setLastActionToOn("sitangry");
        hasLostPatience(guest);
    });
}

// Puts the guest on his chair, and his dish, if he has it, in front of him. He faces the table as it stands now.
void DiningRoom::seat(Customer& guest) {
    const CTPropNode& table = *tableOf(guest.team)->node;
    const std::string& acting = guest.sitter->actName();
    const std::string pose = acting.empty() ? "sithappy" : acting.substr(0, acting.size() - 2);
    guest.sitter->setActionToFix(table, pose, guest.seat());
    hang(guest.sitter, seatOf(guest, table).nodeUI);
    hang(guest.dish, seatOf(guest, table).menuUI);
}

void DiningRoom::playGukeForEat(Customer& guest, double seconds) {
    guest.stage = Customer::eating;
    isServed(guest);
    guest.sitter->setLastActionToOn("eat");
    guest.sitter->hideQpUI();
    guest.dish = dishOf(guest);
    seat(guest);
    guest.walker->after(seconds, [this, &guest] {
        guest.stage = Customer::finished;
        std::exchange(guest.dish, nullptr)->removeFromParent();
        guest.sitter->setLastActionToOn("sithappy");
        hasEaten(guest);
        lookAfter(guest.team);
    });
}

void DiningRoom::eatEndTeamGoPay(GuestTeam& team) {
    int turn = 0;
    for (Customer& guest : team.members) {
        if (guest.stage != Customer::finished) continue;
        guest.walker->inTurn(delayOfMember(turn), [this, &guest, turn] { rise(guest, turn); });
        ++turn;
    }
}

void DiningRoom::rise(Customer& guest, int turn) {
    guest.stage = Customer::queueing;
    clearSeat(guest);
    guest.walker->setVisible(true);
    guest.walker->showQiPaoUI();
    CheckTableIndex(guest.team);
    hasRisen(guest, turn);
}

void DiningRoom::clearSeat(Customer& guest) {
    std::exchange(guest.sitter, nullptr)->removeFromParent();
    if (guest.dish) std::exchange(guest.dish, nullptr)->removeFromParent();
    std::erase(GukeSonForTab, &guest);
}

void DiningRoom::goToDesk(Customer& guest, int placesBehind, std::function<void()> arrived) {
    const auto findWay = [=, this](TilePoint start) {
        auto way = desk ? getNearPath(start, *desk) : std::nullopt;
        if (way) way->resize(std::max<std::ptrdiff_t>(std::ssize(*way) - placesBehind, 1));
        return way;
    };
    walk(*guest.walker, "walk", guestStepTime(), findWay, [=, this, &guest] {
        guest.stage = Customer::paying;
        if (placesBehind == 0) {
            guest.walker->playPayAction(desk->fix);
        } else {
            guest.walker->setLastActionToOn("stand");
        }
        arrived();
    });
}

void DiningRoom::leave(Customer& guest) {
    guest.stage = Customer::leaving;
    if (guest.place() == 0) guest.team.wayOutStart = guest.walker->Pos;
    const auto findWay = [this, &guest](TilePoint start) {
        const TilePoint lead = guest.team.wayOutStart.value_or(start);
        auto way = ReckonGukePath(start, lead);
        const auto rest = ReckonGukePath(lead, entry());
        if (!way || !rest) return ReckonGukePath(start, entry());
        way->insert(way->end(), rest->begin() + 1, rest->end());
        return way;
    };
    walk(*guest.walker, "walk", guestStepTime(), findWay, [this, &guest] {
        --Has_Son_Num;
        street().goHome(guest);
    });
}

// ---- furniture that is moved meanwhile ----

// Puts figures back into furniture that was turned: turning replaces the places in it, and the figures have dropped out
// of the old ones. While a table is put away, its guests are shown standing.
void DiningRoom::followFurniture() {
    for (Customer* guest : GukeSonForTab) {
        const bool hasTable = tableOf(guest->team)->node->isRunning();
        guest->walker->setVisible(!hasTable);
        if (!hasTable || guest->sitter->isRunning()) continue;
        seat(*guest);
        guest->sitter->showQiPaoUI(guest->stage == Customer::ordered ? GuestBubble::waiting : GuestBubble::none);
    }
    postStaff();
}

// Puts a figure or a dish into its place in the furniture. Returns whether it wasn't there yet.
bool DiningRoom::hang(const Ref<Node>& node, const Weak<Node>& place) {
    if (!node || !place || node->parent() == place.get()) return false;
    place->addChild(node);
    return true;
}

Ref<Node> DiningRoom::dishOf(const Customer& guest) {
    const auto dish = make<Image>(IconPath->getSmallMenuIcon(guest.menu_id));
    dish->setName("Image_dish");
    dish->setScale(dishScale);
    return dish;
}

// ---- ways ----

std::optional<DiningRoom::Path> DiningRoom::ReckonGukePath(TilePoint start, TilePoint goal) const {
    const auto isBlocked = [](TilePoint cell) { return !A_starModule::isWalkable(cell); };
    auto path = A_star->findPath(start, goal, true);
    if (path && std::any_of(path->begin() + 1, path->end(), isBlocked)) {  // something has been put in the way since
        A_star->cleanCache();
        path = A_star->findPath(start, goal, true);
    }
    return path ? std::optional(*path) : std::nullopt;
}

std::optional<DiningRoom::Path> DiningRoom::getNearPath(TilePoint start, const CTPropNode& furniture) const {
    auto cells = furniture.getWrapToAbs();
    std::ranges::stable_sort(cells, {}, [&](TilePoint cell) { return A_starModule::distance(start, cell); });
    for (const TilePoint cell : cells) {
        if (auto path = ReckonGukePath(start, cell)) return path;
    }
    return std::nullopt;
}

void DiningRoom::walk(CTPersonNode& figure, const char* pose, double stepTime, FindWay findWay,
                      std::function<void()> arrived, int retries) {
    auto way = findWay(figure.Pos);
    if (!way && retries >= mostRetries) {
        way = slipThrough(figure.Pos, findWay);
        if (way) figure.standOn(way->front());
    }
    if (way) return figure.playSearchPath(std::move(*way), pose, stepTime, std::move(arrived));
    figure.setLastActionToOn("stand");
    figure.after(retryTime, [=, this, &figure] {
        walk(figure, pose, stepTime, findWay, arrived, (retries + 1) % (mostRetries + 1));
    });
}

// Returns a way for a figure that furniture has shut in for good: it begins at the nearest cell that has a way. A
// figure can be shut in because a new layout is only tested from the door.
std::optional<DiningRoom::Path> DiningRoom::slipThrough(TilePoint here, const FindWay& findWay) const {
    if (!findWay(entry())) return std::nullopt;
    std::vector<TilePoint> cells;
    for (int m = 1; m <= CTTileData->Tile_M; ++m) {
        for (int n = 1; n <= CTTileData->Tile_N; ++n)
            if (A_starModule::isWalkable({m, n})) cells.push_back({m, n});
    }
    std::ranges::stable_sort(cells, {}, [here](TilePoint cell) { return A_starModule::distance(here, cell); });
    for (const TilePoint cell : cells) {
        if (auto way = findWay(cell)) return way;
    }
    return std::nullopt;
}
