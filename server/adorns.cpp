// Decorations: what stands in the restaurant and what lies in the warehouse.
#include "server/adorns.h"

#include <map>

#include "rules/formulas/Decorations.h"
#include "server/props.h"
#include "server/world.h"

namespace {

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

// The client has checked the layout. What counts here is that the pieces are the player's own and stand in the room.
wire::SSetAdorns setAdorns(Visit& visit, const wire::CSetAdorns& request) {
    const auto& room = visit.player.restaurant();
    std::map<int, wire::AdornData*> owned;
    for (auto& adorn : *visit.player.mutable_adorns()) owned[adorn.id()] = &adorn;

    wire::SSetAdorns reply;
    for (const auto& moved : request.cell_adorn_datas()) {
        const auto adorn = owned.find(moved.id());
        if (adorn == owned.end()) throw Refused{wire::NOT_OWNED};
        const bool placed = moved.state() == PLACED;
        const bool inside = moved.m() >= 0 && moved.n() >= 0 && moved.m() < room.width() && moved.n() < room.height();
        if ((!placed && moved.state() != STORED) || !inside || moved.direction() < 1 || moved.direction() > 4) {
            throw Refused{wire::BAD_REQUEST};
        }
        adorn->second->set_state(moved.state());
        adorn->second->set_m(placed ? moved.m() : 0);
        adorn->second->set_n(placed ? moved.n() : 0);
        adorn->second->set_direction(moved.direction());
        *reply.add_cell_adorn_datas() = *adorn->second;
    }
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
    give(visit, PROP_GOLD_ID, price);
    return {};
}

// Each copy one level up, paid in the currency that its next level names.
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
