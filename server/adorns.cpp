// Decorations: what stands in the restaurant and what lies in the warehouse.
#include <map>

#include "server/visit.h"

namespace {

constexpr int STORED = 2;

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

}  // namespace

void answerAdorns(Answers& answers) { answers.add(getAllAdorn); }
