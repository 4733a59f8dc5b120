#include "app/CTXunLu/Street.h"

#include <algorithm>

#include "app/CTXunLu/DiningRoom.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "engine/Random.h"

using namespace engine;

namespace {

constexpr int farEnd = -8;
constexpr int nearestLane = 2, furthestLane = 4;
constexpr double pondering = 1;  // seconds, for a guest who is turned away
constexpr double fadeTime = 0.4;

// Returns the cells on straight lines from corner to corner.
Street::Path along(std::initializer_list<TilePoint> corners) {
    Street::Path path{*corners.begin()};
    for (const TilePoint corner : corners) {
        while (path.back() != corner) {
            const TilePoint rest = corner - path.back();
            path.push_back(path.back() + TilePoint{std::clamp(rest.m, -1, 1), std::clamp(rest.n, -1, 1)});
        }
    }
    return path;
}

}  // namespace

Street::~Street() { closeStreet(); }

void Street::init(Node& map) {
    closeStreet();
    room.init(map);
    TileMapUI = &map;
    initMapOutPath();
}

// ---- the ways ----

void Street::initMapOutPath() {
    initGoCTPath();
    initGoBackPath();
}

void Street::initGoCTPath() {
    const TilePoint door = CTWallData->setDoorPosForMe();
    Path_Table.clear();
    for (int lane = nearestLane; lane <= furthestLane; ++lane) {
        const TilePoint bend{CTTileData->Tile_M + lane, CTTileData->Tile_N + lane};
        const TilePoint left{farEnd, bend.n}, right{bend.m, farEnd};
        const Path approach = along({{bend.m, door.n}, door});
        Path_Table.push_front({along({left, bend, right}), approach});
        Path_Table.push_front({along({right, bend, left}), approach});
    }
}

void Street::initGoBackPath() {
    const TilePoint door = CTWallData->setDoorPosForMe();
    GoHome_Path_Table.clear();
    for (int lane = furthestLane; lane >= 1; --lane) {
        const TilePoint bend{CTTileData->Tile_M + lane, CTTileData->Tile_N + lane}, turn{bend.m, door.n};
        GoHome_Path_Table.push_back(randomBetween(0, 1) ? along({door, turn, {bend.m, farEnd}})
                                                        : along({door, turn, bend, {farEnd, bend.n}}));
    }
}

// ---- opening and closing ----

bool Street::openStreet(double period, std::function<void()> tick) {
    closeStreet();
    if (!TileMapUI) return false;
    initMapOutPath();
    TileMapUI->addChild(clock = make<Node>());
    clock->every(period, std::move(tick));
    return true;
}

void Street::closeStreet() {
    room.CloseSearch();
    if (clock) std::exchange(clock, nullptr)->removeFromParent();
    for (const auto& [group_id, team] : GukeTeamData) {
        for (const Customer& guest : team.members) guest.walker->removeFromParent();
    }
    GukeTeamData.clear();
}

std::vector<Customer*> Street::everybody() {
    std::vector<Customer*> all;
    for (auto& [group_id, team] : GukeTeamData) {
        for (Customer& guest : team.members) all.push_back(&guest);
    }
    return all;
}

Customer* Street::findGuest(int id) {
    const auto all = everybody();
    const auto found = std::ranges::find(all, id, &Customer::id);
    return found == all.end() ? nullptr : *found;
}

// ---- coming ----

GuestTeam& Street::spawn(std::span<const wire::CustomerRecord> records, const Loop& loop) {
    GuestTeam& team = GukeTeamData[records.front().group_id()];
    for (const auto& record : records) {
        Customer& guest = team.members.emplace_back(record, team);
        guest.menu_id = record.menu_id();
        guest.gird_id = record.gird_id();
        guest.walker = make<CTPersonNode>(guest);
        guest.walker->setVisible(false);
        guest.walker->standOn(loop.path.front());
        TileMapUI->addChild(guest.walker);
        guest.walker->inTurn(delayOfMember(guest.place()), [this, &guest, loop] {
            if (&guest == &guest.team.members.back()) Path_Table.push_front(loop);
            WalkActionToMapOut(guest, loop);
        });
    }
    return team;
}

// Sends the guest along the street. The leader stops where the way to the door branches off, the others one cell behind
// each other.
void Street::WalkActionToMapOut(Customer& guest, const Loop& loop) {
    CTPersonNode& figure = *guest.walker;
    figure.setVisible(true);
    figure.setOpacity(0);
    figure.run(fadeTo(fadeTime, 255));
    figure.showQiPaoUI();
    const auto corner = std::ranges::find(loop.path, loop.pathGo.front()) - loop.path.begin();
    const auto stop = std::max<std::ptrdiff_t>(corner - guest.place(), 0);
    figure.playSearchPath({loop.path.begin(), loop.path.begin() + stop + 1}, "walk", stepTime(),
                          [=, this, &guest] { decide(guest, loop, stop, corner); });
}

void Street::decide(Customer& guest, const Loop& loop, std::size_t stop, std::size_t corner) {
    CTPersonNode& figure = *guest.walker;
    if (const GuestBubble refusal = admit(guest); refusal != GuestBubble::none) {
        room.giveUpSeat(guest);
        figure.showQiPaoUI(refusal);
        figure.setLastActionToOn("stand");
        const Path rest(loop.path.begin() + stop, loop.path.end());
        figure.after(pondering, [this, &guest, rest] { walkAway(guest, rest); });
        return;
    }
    guest.stage = Customer::admitted;
    Path toDoor(loop.path.begin() + stop, loop.path.begin() + corner);
    toDoor.insert(toDoor.end(), loop.pathGo.begin(), loop.pathGo.end());
    figure.playSearchPath(std::move(toDoor), "walk", stepTime(), [this, &guest] { enter(guest); });
}

// ---- going ----

void Street::goHome(Customer& guest) { walkAway(guest, *customers::drawOne<Path>(GoHome_Path_Table, randomBetween)); }

void Street::walkAway(Customer& guest, Path path) {
    CTPersonNode& figure = *guest.walker;
    const double seconds = stepTime() * static_cast<double>(path.size() - (path.front() == figure.Pos));
    figure.after(seconds - fadeTime, [&figure] { figure.run(fadeTo(fadeTime, 0)); });
    figure.playSearchPath(std::move(path), "walk", stepTime(), [this, &guest] { vanish(guest); });
}

void Street::vanish(Customer& guest) {
    guest.stage = Customer::gone;
    guest.walker->removeFromParent();
    if (guest.team.anyIs(Customer::street, Customer::leaving)) return;
    const auto gone = GukeTeamData.extract(guest.team.group_id());
    teamIsGone(gone.mapped());
}
