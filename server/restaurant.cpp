#include "server/game.h"

namespace {

// Ends the client's login. The popularity comes with it, since no other message brings it.
wire::SGetMainSceneInfo getMainSceneInfo(Visit& visit, const wire::CGetMainSceneInfo&) {
    wire::SGetMainSceneInfo reply = visit.player.restaurant();
    for (const auto& adorn : visit.player.adorns()) {
        if (adorn.state() == 1) *reply.add_cell_datas() = adorn;
    }
    wire::SChnageCustome popularity;
    popularity.set_moods(visit.player.popularity());
    visit.pushAfterReply(popularity);
    return reply;
}

wire::SSetBusiness setBusiness(Visit& visit, const wire::CSetBusiness& request) {
    visit.session->business = request.business();
    wire::SSetBusiness reply;
    reply.set_business(request.business());
    reply.set_gjs(visit.player.restaurant().gjs());
    return reply;
}

}  // namespace

void answerRestaurant(Answers& answers) {
    answers.add(getMainSceneInfo);
    answers.add(setBusiness);
}
