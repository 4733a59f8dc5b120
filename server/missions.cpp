// Missions. They count what the other domains tell.
#include <algorithm>
#include <optional>

#include "rules/formulas/Missions.h"
#include "server/menus.h"
#include "server/missions_save.pb.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

// What a mission asks for: column type_id of st_mission. The target is its param2.
enum Condition {
    DONE_AT_ONCE = 1,
    REACH_RESTAURANT_LEVEL = 2,
    REACH_PLAYER_LEVEL = 3,
    SERVE_GUESTS = 10,
    DEVELOP_DISHES = 12,
    RECRUIT = 13,
    SELL_DISHES = 14,
    EARN_GOLD = 15,
    SEND_FRIEND_POINTS = 16,
    LIKE_ADVERTS = 17,
    OWN_PETS = 18,
    SELL_RECIPE = 19,  // param1
    OWN_RECIPES = 21,
    FEED_PETS = 22,
    ENTER_LEAGUE = 23,
    TABLES_OF_LEVEL = 24,  // param1 or more, like the next two
    CHECKOUTS_OF_LEVEL = 25,
    STOVES_OF_LEVEL = 26,
    OWN_DECORATIONS = 27,
    DISH_ON_MENU = 39,  // of grade param1 or better; here param2 is the recipe
};

using missions::target;

std::int64_t furnitureOfLevel(const Tables& tables, const save::Player& player, int furniture_type,
                              std::int64_t level) {
    return std::ranges::count_if(player.adorns(), [&](const auto& adorn) {
        return adorn.level() >= level && tables.st_res_furniture.at(adorn.config_id()).furniture_type == furniture_type;
    });
}

// How far a mission is that asks for a state of things; nothing for one that counts what is done.
std::optional<std::int64_t> reached(const Tables& tables, const save::Player& player, const MissionRow& row) {
    const auto parameter = row.param1;
    switch (row.type_id) {
        case DONE_AT_ONCE:
            return target(row);
        case REACH_RESTAURANT_LEVEL:
            return player.restaurant().level();
        case REACH_PLAYER_LEVEL:
            return player.info().level();
        case OWN_PETS:
            return player.pets_size();
        case OWN_RECIPES:
            return player.recipes_size();
        case OWN_DECORATIONS:
            return player.adorns_size();
        case TABLES_OF_LEVEL:
            return furnitureOfLevel(tables, player, FURNITURE_TABLE, parameter);
        case CHECKOUTS_OF_LEVEL:
            return furnitureOfLevel(tables, player, FURNITURE_CHECKOUT, parameter);
        case STOVES_OF_LEVEL:
            return furnitureOfLevel(tables, player, FURNITURE_STOVE, parameter);
        case DISH_ON_MENU:
            return gradeOnMenu(tables, player, row.param2) >= parameter;
        default:
            return {};
    }
}

void setPlan(wire::MissionStateData& mission, const MissionRow& row, std::int64_t plan) {
    mission.set_cur_plan(std::min<std::int64_t>(plan, target(row)));
    mission.set_is_finsh(mission.cur_plan() == target(row));
}

wire::MissionStateData newMission(const World& game, const save::Player& player, const MissionRow& row) {
    wire::MissionStateData mission;
    mission.set_mission_class(row.mission_type);
    mission.set_mission_id(row.mission_id);
    mission.set_is_get(0);
    mission.set_begin_time(game.now());
    setPlan(mission, row, reached(game.tables, player, row).value_or(0));
    return mission;
}

// Moves on the open missions. `step` says how far one is now, given its row and how far it was.
template <class Step>
void advance(Visit& visit, Step step) {
    wire::SMissionChange changes;
    for (auto& mission : *visit.saved<save::Missions>().mutable_missions()) {
        const auto* row = mission.is_finsh() ? nullptr : visit.game.tables.st_mission.find(mission.mission_id());
        if (!row) continue;
        const auto before = mission.cur_plan();
        setPlan(mission, *row, std::max<std::int64_t>(before, step(*row, before)));
        if (mission.cur_plan() != before) *changes.add_mission_data() = mission;
    }
    if (!changes.mission_data_size()) return;
    visit.push(changes);
    for (const auto& mission : changes.mission_data()) {
        if (!mission.is_finsh()) continue;
        wire::SFinshMission finished;
        *finished.mutable_mission_data() = mission;
        visit.push(finished);
    }
}

wire::SGetMission getMission(Visit& visit, const wire::CGetMission& request) {
    wire::SGetMission reply;
    reply.set_mission_class(request.mission_class());
    int taken = 0;
    for (const auto& mission : visit.saved<save::Missions>().missions()) {
        if (mission.mission_class() != request.mission_class()) continue;
        *reply.add_mission_datas() = mission;
        taken += mission.is_get();
    }
    if (request.mission_class() == MISSION_TYPE_LINE) reply.set_other_mission_num(taken);
    return reply;
}

wire::SGiveMission giveMission(Visit& visit, const wire::CGiveMission& request) {
    auto& missions = *visit.saved<save::Missions>().mutable_missions();
    const auto mission = std::ranges::find(missions, request.mission_id(), &wire::MissionStateData::mission_id);
    if (mission == missions.end()) throw Refused{wire::NOT_FOUND};
    if (!mission->is_finsh()) throw Refused{wire::NOT_FINISHED};
    if (mission->is_get()) throw Refused{wire::ALREADY_DONE};
    mission->set_is_get(1);

    wire::SGiveMission reply;
    reply.set_mission_id(request.mission_id());
    const auto reward_id = visit.game.tables.st_mission.at(request.mission_id()).reward_id;
    for (const auto& granted : grantGroup(visit, reward_id)) {
        auto& shown = *reply.add_reward_datas();
        shown.set_item_type(granted.reward_type());
        shown.set_item_id(granted.item_id());
        shown.set_item_num(granted.number());
    }

    visit.reply_first = true;
    for (const auto& row : visit.game.tables.st_mission) {
        if (row.pre_id != request.mission_id()) continue;
        wire::SAddNewMission next;
        *next.mutable_mission_data() = *missions.Add() = newMission(visit.game, visit.player, row);
        visit.push(next);
    }
    return reply;
}

// Adds the missions that are new since the player was last seen: all at first, later those of the day and the week.
void renewMissions(Visit& visit, const happened::NewDay& day) {
    auto& saved = visit.saved<save::Missions>();
    const int today = day.today;
    if (saved.day() == today) return;
    const bool first_time = saved.day() == 0;
    const int monday = today - (today + 3) % 7;  // day 0 was a Thursday
    const bool new_week = saved.day() < monday;
    saved.set_day(today);

    const auto renewed = [&](std::int64_t mission_class) {
        if (mission_class == MISSION_TYPE_LINE || mission_class == MISSION_TYPE_EVERY) return true;
        if (mission_class == MISSION_TYPE_WEEK) return new_week;
        return first_time && mission_class != MISSION_TYPE_LIMIT;  // limited ones come with their activity
    };
    auto& missions = *saved.mutable_missions();
    missions.erase(std::remove_if(missions.begin(), missions.end(),
                                  [&](const auto& mission) { return renewed(mission.mission_class()); }),
                   missions.end());
    for (const auto& row : visit.game.tables.st_mission) {
        if (row.pre_id == 0 && renewed(row.mission_type)) {
            *missions.Add() = newMission(visit.game, visit.player, row);
        }
    }
}

// Something was done so many times. The parameter is the mission's param1.
void countMission(Visit& visit, Condition condition, std::int64_t times, int parameter = 0) {
    advance(visit, [=](const MissionRow& row, std::int64_t before) {
        const bool counts = row.type_id == condition && row.param1 == parameter;
        return counts ? before + times : before;
    });
}

// Moves on the missions that ask for a state of things.
void checkMissions(Visit& visit, const happened::Changed&) {
    advance(visit, [&visit](const MissionRow& row, std::int64_t before) {
        return reached(visit.game.tables, visit.player, row).value_or(before);
    });
}

void countSale(Visit& visit, const happened::DishSold& sale) {
    countMission(visit, SERVE_GUESTS, 1);
    countMission(visit, SELL_DISHES, 1);
    countMission(visit, EARN_GOLD, sale.profit);
    countMission(visit, SELL_RECIPE, 1, sale.menu_id);
}
void countDevelopment(Visit& visit, const happened::DishDeveloped&) { countMission(visit, DEVELOP_DISHES, 1); }
void countDraws(Visit& visit, const happened::PetsDrawn& draws) { countMission(visit, RECRUIT, draws.count); }
void countTreats(Visit& visit, const happened::PetFed& treats) { countMission(visit, FEED_PETS, treats.count); }
void countPoints(Visit& visit, const happened::FriendPointsSent& points) {
    countMission(visit, SEND_FRIEND_POINTS, points.count);
}
void countLike(Visit& visit, const happened::AdvertLiked&) { countMission(visit, LIKE_ADVERTS, 1); }
void countContest(Visit& visit, const happened::LeagueEntered&) { countMission(visit, ENTER_LEAGUE, 1); }

const Domain domain("missions", [](Duties& duties) {
    duties.answer(getMission);
    duties.answer(giveMission);
    duties.hear(renewMissions);
    duties.hear(checkMissions);
    duties.hear(countSale);
    duties.hear(countDevelopment);
    duties.hear(countDraws);
    duties.hear(countTreats);
    duties.hear(countPoints);
    duties.hear(countLike);
    duties.hear(countContest);
});

}  // namespace
