// Decorations: what stands in the restaurant and what lies in the warehouse.
#include <map>

#include "server/visit.h"

namespace {

enum State { PLACED = 1, STORED };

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

}  // namespace

void answerAdorns(Answers& answers) {
    answers.add(getAllAdorn);
    answers.add(setAdorns);
}
