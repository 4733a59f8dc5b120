#include "server/world.h"

namespace {

constexpr int PLACED = 1;

// Ends the client's login. The popularity follows, since no other message brings it.
wire::SGetMainSceneInfo getMainSceneInfo(Visit& visit, const wire::CGetMainSceneInfo&) {
    wire::SGetMainSceneInfo reply = visit.player.restaurant();
    for (const auto& adorn : visit.player.adorns()) {
        if (adorn.state() == PLACED) *reply.add_cell_datas() = adorn;
    }
    visit.reply_first = true;
    wire::SChnageCustome popularity;
    popularity.set_moods(visit.player.popularity());
    visit.push(popularity);
    return reply;
}

// Whoever was in the restaurant is gone when it closes, and nobody is left from before when it opens.
wire::SSetBusiness setBusiness(Visit& visit, const wire::CSetBusiness& request) {
    Session& session = *visit.session;
    session.business = request.business();
    session.guests = {.last_id = session.guests.last_id};
    if (request.business() && session.offline.gold()) {
        visit.reply_first = true;
        visit.push(session.offline);
        session.offline.Clear();
    }
    wire::SSetBusiness reply;
    reply.set_business(request.business());
    reply.set_gjs(visit.player.restaurant().gjs());
    return reply;
}

wire::SSetChapter setChapter(Visit& visit, const wire::CSetChapter& request) {
    const auto* chapter = visit.game.tables.st_chapter.find(request.chapter_id());
    auto& restaurant = *visit.player.mutable_restaurant();
    if (!chapter) throw Refused{wire::NOT_FOUND};
    if (chapter->number("act")) throw Refused{wire::NOT_OPEN};  // only during its activity
    if (restaurant.level() < chapter->number("res_lv_limit") ||
        visit.player.info().level() < chapter->number("player_lv_limit")) {
        throw Refused{wire::LEVEL_TOO_LOW};
    }
    restaurant.set_chapter_id(request.chapter_id());
    wire::SSetChapter reply;
    reply.set_chapter_id(request.chapter_id());
    reply.set_gjs(restaurant.gjs());
    return reply;
}

}  // namespace

void answerRestaurant(Answers& answers) {
    answers.add(getMainSceneInfo);
    answers.add(setBusiness);
    answers.add(setChapter);
}
