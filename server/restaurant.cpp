#include "rules/Days.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/Tutorial.h"
#include "server/activities.h"
#include "server/adorns.h"
#include "server/guests.h"
#include "server/levels.h"
#include "server/menus.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

constexpr int shortestAbsence = 600;  // seconds; a shorter absence earns nothing
constexpr int longestAbsence = 8 * secondsAnHour;
constexpr int goldAMinute = 15;     // times the restaurant's level
constexpr int secondsAGuest = 900;  // a guest's experience is earned this often; gold goes by the minute

// While the owner is away, the restaurant earns a little.
void earnOffline(Visit& visit, std::int64_t away) {
    const save::Player& player = visit.player;
    away = std::min<std::int64_t>(away, longestAbsence);
    if (player.info().guide() < tutorial::finished || away < shortestAbsence) return;
    auto& earned = visit.passing<wire::SOfflineReward>();
    earned.set_gold(away / 60 * goldAMinute * player.restaurant().level());

    // The experience stops just short of the restaurant's next level, so that the owner is there to see it grow.
    const auto& restaurant = player.restaurant();
    const auto lastStep = visit.game.tables.st_res_lv.at(restaurant.level()).res_exp - 1 - restaurant.exp();
    const Experience each = experienceOfGuest(restaurant);
    const auto guests = away / secondsAGuest;
    earned.set_scene_exp(std::max<std::int64_t>(std::min(guests * each.restaurant, lastStep), 0));
    earned.set_player_exp(guests * each.player);
    gainSceneExp(visit, earned.scene_exp());
    gainExp(visit, earned.player_exp());
    grant(visit, RW_PROP, PROP_GOLD_ID, int(earned.gold()));  // last, as a new level brings a larger purse
}

void earnUntilLogin(Visit& visit, const happened::LoggedIn&) {
    earnOffline(visit, visit.game.now() - visit.player.seen_at());
}

// Sends what was earned while the player was away. The client shows it at once.
void showOffline(Visit& visit) {
    auto& earned = visit.passing<wire::SOfflineReward>();
    if (earned.gold() || earned.player_exp()) visit.push(earned);
    earned.Clear();
}

void earnAsleep(Visit& visit, const happened::WokeUp& device) {
    earnOffline(visit, device.asleep);
    if (visit.passing<save::Guests>().open()) showOffline(visit);
}

// At login, this reply makes the client open its main screen. The popularity follows in a message of its own, as the
// reply has no field for it.
wire::SGetMainSceneInfo getMainSceneInfo(Visit& visit, const wire::CGetMainSceneInfo&) {
    wire::SGetMainSceneInfo reply = visit.player.restaurant();
    for (const auto& adorn : visit.player.adorns()) {
        if (adorn.state() == PLACED) *reply.add_cell_datas() = adorn;
    }
    visit.placeReply();
    wire::SChnageCustome popularity;
    popularity.set_moods(visit.player.popularity());
    visit.push(popularity);
    return reply;
}

wire::SSetBusiness setBusiness(Visit& visit, const wire::CSetBusiness& request) {
    setOpen(visit.passing<save::Guests>(), request.business(), visit.game.now());
    if (request.business()) {
        visit.placeReply();
        showOffline(visit);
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
    if (chapter->act && !isChapterOffered(visit, chapter->chapter_id)) throw Refused{wire::NOT_OPEN};
    if (chapters::lockOf(*chapter, restaurant.level(), visit.player.info().level()) != chapters::Lock::open) {
        throw Refused{wire::LEVEL_TOO_LOW};
    }
    const ChapterRow& before = visit.game.tables.st_chapter.at(restaurant.chapter_id());
    rememberWayBack(visit, before);
    restaurant.set_chapter_id(request.chapter_id());
    visit.placeReply();
    followPurses(visit, before);
    wire::SSetChapter reply;
    reply.set_chapter_id(request.chapter_id());
    reply.set_gjs(restaurant.gjs());
    return reply;
}

const Domain domain("restaurant", [](Duties& duties) {
    duties.answer(getMainSceneInfo);
    duties.answer(setBusiness);
    duties.answer(setChapter);
    duties.hear(earnUntilLogin);
    duties.hear(earnAsleep);
});

}  // namespace
