#include "server/missions.h"

#include <algorithm>
#include <optional>

#include "server/menus.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

enum MissionClass { MAIN = 1, SIDE, DAILY, WEEKLY, SEVEN_DAY, ACHIEVEMENT, LIMITED };

std::int64_t target(const Table::Row& row) { return row.number("type_id") == DISH_ON_MENU ? 1 : row.number("param2"); }

std::int64_t furnitureOfLevel(const Tables& tables, const save::Player& player, int furniture_type,
                              std::int64_t level) {
    return std::ranges::count_if(player.adorns(), [&](const auto& adorn) {
        return adorn.level() >= level &&
               tables.st_res_furniture.at(adorn.config_id()).number("furniture_type") == furniture_type;
    });
}

// How far a mission is that asks for a state of things; nothing for one that counts what is done.
std::optional<std::int64_t> reached(const Tables& tables, const save::Player& player, const Table::Row& row) {
    const auto parameter = row.number("param1");
    switch (row.number("type_id")) {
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
            return furnitureOfLevel(tables, player, 2, parameter);
        case CHECKOUTS_OF_LEVEL:
            return furnitureOfLevel(tables, player, 3, parameter);
        case STOVES_OF_LEVEL:
            return furnitureOfLevel(tables, player, 4, parameter);
        case DISH_ON_MENU:
            return gradeOnMenu(tables, player, int(row.number("param2"))) >= parameter;
        default:
            return {};
    }
}

void setPlan(wire::MissionStateData& mission, const Table::Row& row, std::int64_t plan) {
    mission.set_cur_plan(std::min(plan, target(row)));
    mission.set_is_finsh(mission.cur_plan() == target(row));
}

wire::MissionStateData newMission(const World& game, const save::Player& player, const Table::Row& row) {
    wire::MissionStateData mission;
    mission.set_mission_class(int(row.number("mission_type")));
    mission.set_mission_id(int(row.number("mission_id")));
    mission.set_is_get(0);
    mission.set_begin_time(game.now());
    setPlan(mission, row, reached(game.tables, player, row).value_or(0));
    return mission;
}

// Moves on the open missions. `step` says how far one is now, given its row and how far it was.
template <class Step>
void advance(Visit& visit, Step step) {
    wire::SMissionChange changes;
    for (auto& mission : *visit.player.mutable_missions()) {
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
    renewMissions(visit.game, visit.player);
    wire::SGetMission reply;
    reply.set_mission_class(request.mission_class());
    int taken = 0;
    for (const auto& mission : visit.player.missions()) {
        if (mission.mission_class() != request.mission_class()) continue;
        *reply.add_mission_datas() = mission;
        taken += mission.is_get();
    }
    if (request.mission_class() == SIDE) reply.set_other_mission_num(taken);
    return reply;
}

wire::SGiveMission giveMission(Visit& visit, const wire::CGiveMission& request) {
    auto& missions = *visit.player.mutable_missions();
    const auto mission = std::ranges::find(missions, request.mission_id(), &wire::MissionStateData::mission_id);
    if (mission == missions.end()) throw Refused{wire::NOT_FOUND};
    if (!mission->is_finsh()) throw Refused{wire::NOT_FINISHED};
    if (mission->is_get()) throw Refused{wire::ALREADY_DONE};
    mission->set_is_get(1);

    wire::SGiveMission reply;
    reply.set_mission_id(request.mission_id());
    const auto reward_id = visit.game.tables.st_mission.at(request.mission_id()).number("reward_id");
    for (const auto& row : visit.game.tables.st_reward) {
        if (row.number("reward_id") != reward_id) continue;
        auto& reward = *reply.add_reward_datas();
        reward.set_item_type(int(row.number("reward_type")));
        reward.set_item_id(int(row.number("item_id")));
        reward.set_item_num(int(row.number("number")));
        grant(visit, reward.item_type(), reward.item_id(), reward.item_num());
    }

    visit.reply_first = true;
    for (const auto& row : visit.game.tables.st_mission) {
        if (row.number("pre_id") != request.mission_id()) continue;
        wire::SAddNewMission next;
        *next.mutable_mission_data() = *visit.player.add_missions() = newMission(visit.game, visit.player, row);
        visit.push(next);
    }
    return reply;
}

}  // namespace

void renewMissions(const World& game, save::Player& player) {
    const int today = game.today();
    if (player.missions_day() == today) return;
    const bool first_time = player.missions_day() == 0;
    const int monday = today - (today + 3) % 7;  // day 0 was a Thursday
    const bool new_week = player.missions_day() < monday;
    player.set_missions_day(today);

    const auto renewed = [&](std::int64_t mission_class) {
        if (mission_class == SIDE || mission_class == DAILY) return true;
        if (mission_class == WEEKLY) return new_week;
        return first_time && mission_class != LIMITED;  // limited ones come with their activity
    };
    auto& missions = *player.mutable_missions();
    missions.erase(std::remove_if(missions.begin(), missions.end(),
                                  [&](const auto& mission) { return renewed(mission.mission_class()); }),
                   missions.end());
    for (const auto& row : game.tables.st_mission) {
        if (row.number("pre_id") == 0 && renewed(row.number("mission_type"))) {
            *player.add_missions() = newMission(game, player, row);
        }
    }
}

void countMission(Visit& visit, Condition condition, std::int64_t times, int parameter) {
    advance(visit, [=](const Table::Row& row, std::int64_t before) {
        const bool counts = row.number("type_id") == condition && row.number("param1") == parameter;
        return counts ? before + times : before;
    });
}

void checkMissions(Visit& visit) {
    advance(visit, [&visit](const Table::Row& row, std::int64_t before) {
        return reached(visit.game.tables, visit.player, row).value_or(before);
    });
}

void answerMissions(Answers& answers) {
    answers.add(getMission);
    answers.add(giveMission);
}
