#include "server/missions.h"

#include <algorithm>

#include "server/game.h"

namespace {

enum MissionClass { MAIN = 1, SIDE, DAILY, WEEKLY, SEVEN_DAY, ACHIEVEMENT, LIMITED };
constexpr int DONE_AT_ONCE = 1;  // the condition of the welcome mission

wire::MissionStateData newMission(const Game& game, const Table::Row& row) {
    const bool done = row.number("type_id") == DONE_AT_ONCE;
    wire::MissionStateData mission;
    mission.set_mission_class(int(row.number("mission_type")));
    mission.set_mission_id(int(row.number("mission_id")));
    mission.set_is_finsh(done);
    mission.set_is_get(0);
    mission.set_cur_plan(done ? row.number("param2") : 0);
    mission.set_begin_time(game.now());
    return mission;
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

}  // namespace

void renewMissions(const Game& game, save::Player& player) {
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
            *player.add_missions() = newMission(game, row);
        }
    }
}

void answerMissions(Answers& answers) { answers.add(getMission); }
