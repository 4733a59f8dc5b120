// Decorations: what stands in the restaurant and what lies in the warehouse.
#include "server/adorns.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <vector>

#include "rules/formulas/Decorations.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

void setPlace(wire::AdornData& adorn, int state, int m, int n, int direction) {
    adorn.set_state(state);
    adorn.set_m(m);
    adorn.set_n(n);
    adorn.set_direction(direction);
}

void store(wire::AdornData& adorn) { setPlace(adorn, STORED, 0, 0, 1); }

bool hangsOnWall(const FurnitureRow& row) {
    return row.furniture_type == FURNITURE_WALLPAPER || row.furniture_type == FURNITURE_WALL_ORNAMENT ||
           row.furniture_type == FURNITURE_DOOR;
}

// Moves a piece that hangs on a front wall to where that wall is now. On the right wall it also moves along the wall,
// so that the door's cell stays free.
void followFrontWall(wire::AdornData& adorn, const wire::SGetMainSceneInfo& room) {
    const int rightWall = room.width() - 1, leftWall = room.height() - 1;
    if (adorn.direction() == 3) adorn.set_n(leftWall);
    if (adorn.direction() == 4) {
        adorn.set_n(std::min(adorn.n() + rightWall - adorn.m(), leftWall - 1));
        adorn.set_m(rightWall);
    }
}

// The cells that a placed piece occupies, as {layer, m, n}. Only pieces in the same layer get in each other's way. All
// standing pieces are in layer 0. Floors and each type of wall piece have a layer of their own.
std::vector<std::array<int, 3>> claimsOf(const wire::AdornData& adorn, const FurnitureRow& row) {
    const bool stands = !hangsOnWall(row) && row.furniture_type != FURNITURE_FLOOR;
    const auto cells = cellsOf(row, adorn.m(), adorn.n(), adorn.direction());
    std::vector<std::array<int, 3>> claims;
    for (int m = 0; m < cells.wide; ++m) {
        for (int n = 0; n < cells.deep; ++n)
            claims.push_back({stands ? 0 : row.furniture_type, cells.m + m, cells.n + n});
    }
    return claims;
}

// Older saves may have left two pieces on one cell: the newer one goes into the warehouse.
void storeWhatHasNoRoom(Visit& visit, const happened::LoggedIn&) {
    std::set<std::array<int, 3>> taken;
    for (auto& adorn : *visit.player.mutable_adorns()) {  // the oldest first
        const auto* row = visit.game.tables.st_res_furniture.find(adorn.config_id());
        if (!row || adorn.state() != PLACED) continue;
        const auto claims = claimsOf(adorn, *row);
        if (std::ranges::none_of(claims, [&](const auto& claim) { return taken.contains(claim); })) {
            taken.insert(claims.begin(), claims.end());
        } else {
            store(adorn);
        }
    }
}

wire::SGetAllAdorn getAllAdorn(Visit& visit, const wire::CGetAllAdorn&) {
    std::map<std::pair<int, int>, wire::PackAdornData> packs;  // by item and level
    for (const auto& adorn : visit.player.adorns()) {
        if (adorn.state() != STORED) continue;
        auto& pack = packs[{adorn.config_id(), adorn.level()}];
        pack.set_config_id(adorn.config_id());
        pack.set_level(adorn.level());
        pack.add_id(adorn.id());
    }
    wire::SGetAllAdorn reply;
    for (const auto& [key, pack] : packs) *reply.add_adorn_datas() = pack;
    return reply;
}

wire::SSetAdorns setAdorns(Visit& visit, const wire::CSetAdorns& request) {
    wire::SSetAdorns reply;
    for (const auto* adorn : arrangeAdorns(visit, request.cell_adorn_datas())) *reply.add_cell_adorn_datas() = *adorn;
    return reply;
}

wire::SSaleAdorn saleAdorn(Visit& visit, const wire::CSaleAdorn& request) {
    auto& adorns = *visit.player.mutable_adorns();
    std::int64_t price = 0;
    for (const int id : request.ids()) {
        const auto sold = std::ranges::find(adorns, id, &wire::AdornData::id);
        if (sold == adorns.end() || sold->state() != STORED) throw Refused{wire::NOT_OWNED};
        price += visit.game.tables.st_res_furniture.at(sold->config_id()).sell_price;
        adorns.erase(sold);
    }
    grant(visit, RW_PROP, PROP_GOLD_ID, static_cast<int>(price));
    return {};
}

// Raises each piece by one level. The price is in the currency that its next level names.
wire::SAdornLevelUp adornLevelUp(Visit& visit, const wire::CAdornLevelUp& request) {
    auto& adorns = *visit.player.mutable_adorns();
    std::map<int, std::int64_t> prices;  // by currency
    wire::SAdornLevelUp reply;
    for (const int id : request.id()) {
        const auto adorn = std::ranges::find(adorns, id, &wire::AdornData::id);
        if (adorn == adorns.end()) throw Refused{wire::NOT_OWNED};
        const auto levels = visit.game.tables.st_res_furniture_level.find(adorn->config_id());
        const auto next = decorations::upgrade(levels, adorn->level(), 1);
        if (!next) throw Refused{wire::LIMIT_REACHED};
        if (next->restaurantLevel > visit.player.restaurant().level()) throw Refused{wire::LEVEL_TOO_LOW};
        prices[next->prop_id] += next->price;
        adorn->set_level(adorn->level() + 1);
        *reply.add_adorn_data() = *adorn;
    }
    for (const auto& [currency, price] : prices) pay(visit, currency, price);
    return reply;
}

const Domain domain("adorns", [](Duties& duties) {
    duties.answer(getAllAdorn);
    duties.answer(setAdorns);
    duties.answer(saleAdorn);
    duties.answer(adornLevelUp);
    duties.hear(storeWhatHasNoRoom);
});

}  // namespace

wire::AdornData& newAdorn(save::Player& player, int config_id) {
    player.set_last_adorn_id(player.last_adorn_id() + 1);
    auto& adorn = *player.add_adorns();
    adorn.set_id(player.last_adorn_id());
    adorn.set_config_id(config_id);
    adorn.set_level(1);
    adorn.set_state(STORED);
    return adorn;
}

void put(save::Player& player, const Placement& place) {
    setPlace(newAdorn(player, place.config_id), PLACED, place.m, place.n, place.direction);
}

void lineRoom(save::Player& player, int floor, int wallpaper) {
    const int room = player.restaurant().width() - 2;
    for (int m = 1; m <= room; ++m) {
        for (int n = 1; n <= room; ++n) put(player, {floor, m, n, 1});
    }
    for (int cell = 1; cell <= room; ++cell) {
        put(player, {wallpaper, 0, cell, 1});
        put(player, {wallpaper, cell, 0, 2});
    }
}

// The longer side runs along n for pieces that stand in direction 1 or 3, and for pieces that hang on wall 1 or 4.
decorations::Cells cellsOf(const FurnitureRow& row, int m, int n, int direction) {
    const auto [shorter, longer] = std::minmax(row.furniture_wide, row.furniture_long);
    const bool isLongAlongN = direction == 1 || direction == (hangsOnWall(row) ? 4 : 3);
    return {m, n, isLongAlongN ? shorter : longer, isLongAlongN ? longer : shorter};
}

// The client has checked the layout. The server only makes sure that the pieces are the player's own and lie inside the
// room.
std::vector<const wire::AdornData*> arrangeAdorns(Visit& visit,
                                                  const google::protobuf::RepeatedPtrField<wire::AdornData>& wanted) {
    std::map<int, wire::AdornData*> owned;
    for (auto& adorn : *visit.player.mutable_adorns()) owned[adorn.id()] = &adorn;

    std::vector<const wire::AdornData*> arranged;
    for (const auto& moved : wanted) {
        const auto adorn = owned.find(moved.id());
        if (adorn == owned.end()) throw Refused{wire::NOT_OWNED};
        if (moved.state() != PLACED && moved.state() != STORED) throw Refused{wire::BAD_REQUEST};
        if (moved.state() == STORED)
            store(*adorn->second);
        else
            placeAdorn(visit, *adorn->second, moved.m(), moved.n(), moved.direction());
        arranged.push_back(adorn->second);
    }
    return arranged;
}

void placeAdorn(const Visit& visit, wire::AdornData& adorn, int m, int n, int direction) {
    const auto& room = visit.player.restaurant();
    const bool hangs = hangsOnWall(visit.game.tables.st_res_furniture.at(adorn.config_id()));
    const int wall = hangs ? 0 : 1;  // the outermost cells belong to the walls
    const bool inside = m >= wall && n >= wall && m < room.width() - wall && n < room.height() - wall;
    if (!inside || direction < 1 || direction > 4) throw Refused{wire::BAD_REQUEST};
    setPlace(adorn, PLACED, m, n, direction);
    if (hangs) followFrontWall(adorn, room);  // the room may have grown while the request was on its way
}

void growRoom(save::Player& player) {
    auto& room = *player.mutable_restaurant();
    const int rightWall = room.width() - 1, leftWall = room.height() - 1;
    room.set_width(room.width() + 1);
    room.set_height(room.height() + 1);
    for (auto& adorn : *player.mutable_adorns()) {
        if (adorn.state() == PLACED && (adorn.m() == rightWall || adorn.n() == leftWall)) followFrontWall(adorn, room);
    }
}
