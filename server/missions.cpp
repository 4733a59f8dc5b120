// Missions. They count the events that the other domains tell.
#include "server/missions.h"

#include <algorithm>
#include <optional>
#include <set>

#include "rules/ActivityFile.h"
#include "rules/Days.h"
#include "rules/formulas/Missions.h"
#include "server/lists.h"
#include "server/mails.h"
#include "server/menus.h"
#include "server/missions_save.pb.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

constexpr int morningSideMissions = 2;  // the others of the day come from guests' stories

using missions::Condition, missions::target;
using enum missions::Condition;

std::int64_t furnitureOfLevel(const Tables& tables, const save::Player& player, int furniture_type,
                              std::int64_t level) {
    return std::ranges::count_if(player.adorns(), [&](const auto& adorn) {
        return adorn.level() >= level && tables.st_res_furniture.at(adorn.config_id()).furniture_type == furniture_type;
    });
}

// The progress of a mission that asks for something the player has or has reached; nothing for a mission that counts
// what he does.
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
            return offerOnMenu(tables, player, row.param2).grade >= parameter;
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

// Whether this is a side mission that was not finished in time.
bool hasRunOut(const World& game, const wire::MissionStateData& mission) {
    const auto* row = game.tables.st_mission.find(mission.mission_id());
    return row && row->mission_type == MISSION_TYPE_LINE && row->limit_time > 0 && !mission.is_finsh() &&
           missions::secondsLeft(mission.begin_time(), row->limit_time, game.now()) == 0;
}

// Removes the missions that pass the test, and mails their unclaimed rewards. A contest's points are left out, as the
// contest is over, too.
template <class Test>
void dropWhere(Visit& visit, Test test) {
    Letter letter{"미션 선물을 두고 가셨어요", "다 해 놓고 안 받으신 선물을 챙겨 두었어요. 잊지 말고 꺼내 가세요!"};
    eraseIf(*visit.saved<save::Missions>().mutable_missions(), [&](const auto& mission) {
        if (!test(mission)) return false;
        const auto* row = visit.game.tables.st_mission.find(mission.mission_id());
        if (row && mission.is_finsh() && !mission.is_get())
            std::ranges::copy_if(rewardsOf(visit, int(row->reward_id)), std::back_inserter(letter.rewards),
                                 [](const auto& item) { return item.item_id() != ASSIGN_CHAPTER_EPTID; });
        return true;
    });
    sendPrizes(visit, letter);
}

wire::MissionStateData& renew(Visit& visit, const MissionRow& row) {
    dropWhere(visit, [&](const auto& mission) { return mission.mission_id() == row.mission_id; });
    return *visit.saved<save::Missions>().add_missions() = newMission(visit.game, visit.player, row);
}

// The side missions that can be given: the player isn't doing them now, and has no reward of theirs waiting.
std::vector<const MissionRow*> freeSideMissions(Visit& visit) {
    const auto& held = visit.saved<save::Missions>().missions();
    std::vector<const MissionRow*> free;
    for (const auto& row : visit.game.tables.st_mission) {
        if (row.mission_type != MISSION_TYPE_LINE) continue;
        const auto mission = std::ranges::find(held, row.mission_id, &wire::MissionStateData::mission_id);
        if (mission == held.end() || mission->is_get() || hasRunOut(visit.game, *mission)) free.push_back(&row);
    }
    return free;
}

// Picks the side mission `mission_id`, or with 0 any that can be given; these take turns from day to day. Null if none
// can be given, or if the player has already had MaxLineMissionDay of them today.
const MissionRow* takeSideMission(Visit& visit, int mission_id = 0) {
    auto& saved = visit.saved<save::Missions>();
    auto free = freeSideMissions(visit);
    if (mission_id) std::erase_if(free, [=](const MissionRow* row) { return row->mission_id != mission_id; });
    if (free.empty() || saved.side_missions() >= MaxLineMissionDay) return nullptr;
    saved.set_side_missions(saved.side_missions() + 1);
    return free[std::size_t(saved.day() + saved.side_missions()) % free.size()];
}

// Updates the progress of the open missions. `step` takes a mission's row and its progress so far, and returns the new
// progress. If it returns nothing, reached() decides, or else the progress stays the same. An update of the game may
// have changed what a mission asks for, but a finished one stays finished.
template <class Step>
void advance(Visit& visit, Step step) {
    wire::SMissionChange changes;
    for (auto& mission : *visit.saved<save::Missions>().mutable_missions()) {
        const auto* row = visit.game.tables.st_mission.find(mission.mission_id());
        if (!row || hasRunOut(visit.game, mission)) continue;
        const auto before = mission.cur_plan();
        std::optional<std::int64_t> now = mission.is_finsh() ? target(*row) : step(*row, before);
        if (!now) now = reached(visit.game.tables, visit.player, *row);
        setPlan(mission, *row, now.value_or(before));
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

wire::SGetMission listOf(Visit& visit, int mission_class) {
    const auto& saved = visit.saved<save::Missions>();
    wire::SGetMission list;
    list.set_mission_class(mission_class);
    for (const auto& mission : saved.missions()) {
        if (mission.mission_class() == mission_class && !hasRunOut(visit.game, mission))
            *list.add_mission_datas() = mission;
    }
    if (mission_class == MISSION_TYPE_LINE) list.set_other_mission_num(saved.side_missions());
    return list;
}

wire::SGetMission getMission(Visit& visit, const wire::CGetMission& request) {
    return listOf(visit, request.mission_class());
}

// Why a mission's reward can't be claimed. A mission that comes again may have begun its next round since the client
// saw it finished, and its reward was mailed. For any other mission, the reason is `usual`.
wire::error_message refusalOf(const World& game, int mission_id, wire::error_message usual) {
    const auto* row = game.tables.st_mission.find(mission_id);
    const auto comesAgain = {MISSION_TYPE_EVERY, MISSION_TYPE_WEEK, MISSION_TYPE_LIMIT};
    return row && std::ranges::count(comesAgain, row->mission_type) ? wire::PRIZE_MAILED : usual;
}

// Starts the main missions and achievements whose turn has come. Each comes once, after the one before it was claimed,
// and stays. An update of the game may insert more of them, which players who are past that place get, too.
void openLastingMissions(Visit& visit, const happened::LoggedIn& = {}) {
    std::set<std::int64_t> held, claimed;
    for (const auto& mission : visit.saved<save::Missions>().missions()) {
        held.insert(mission.mission_id());
        if (mission.is_get()) claimed.insert(mission.mission_id());
    }
    for (const auto& row : visit.game.tables.st_mission) {
        const bool lasting = row.mission_type == MISSION_TYPE_MAIN || row.mission_type == MISSION_TYPE_ECHIE;
        if (lasting && !held.contains(row.mission_id) && (row.pre_id == 0 || claimed.contains(row.pre_id)))
            startMission(visit, row.mission_id);
    }
}

wire::SGiveMission giveMission(Visit& visit, const wire::CGiveMission& request) {
    auto& missions = *visit.saved<save::Missions>().mutable_missions();
    const auto mission = std::ranges::find(missions, request.mission_id(), &wire::MissionStateData::mission_id);
    if (mission == missions.end()) throw Refused{refusalOf(visit.game, request.mission_id(), wire::NOT_FOUND)};
    if (!mission->is_finsh()) throw Refused{refusalOf(visit.game, request.mission_id(), wire::NOT_FINISHED)};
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

    visit.placeReply();
    openLastingMissions(visit);
    return reply;
}

void renewMissions(Visit& visit, const happened::NewDay& day) {
    auto& saved = visit.saved<save::Missions>();
    const int today = day.today;
    if (saved.day() == today) return;
    const bool new_week = days::weekOf(saved.day()) != days::weekOf(today);
    saved.set_day(today);

    const auto renewed = [&](std::int64_t mission_class) {
        if (mission_class == MISSION_TYPE_EVERY) return true;
        // Limited missions come with their activity. Those of a player's first week are never given: no screen lists
        // them, so their red dot would never go out.
        return mission_class == MISSION_TYPE_WEEK && new_week;
    };
    dropWhere(visit, [&](const auto& mission) {
        if (mission.mission_class() == MISSION_TYPE_LINE) return mission.is_get() || hasRunOut(visit.game, mission);
        return renewed(mission.mission_class());
    });
    for (const auto& row : visit.game.tables.st_mission) {
        if (row.pre_id == 0 && renewed(row.mission_type)) renew(visit, row);
    }

    saved.set_side_missions(0);
    for (int i = 0; i < morningSideMissions; ++i) {
        if (const MissionRow* row = takeSideMission(visit)) renew(visit, *row);
    }
    if (day.before) visit.push(listOf(visit, MISSION_TYPE_LINE));  // the one list that the client doesn't ask for again
}

// Adds `times` to the missions with this condition whose param1 is `parameter`.
void countMission(Visit& visit, Condition condition, std::int64_t times, int parameter = 0) {
    advance(visit, [=](const MissionRow& row, std::int64_t before) {
        const bool counts = row.type_id == condition && row.param1 == parameter;
        return counts ? std::optional(before + times) : std::nullopt;
    });
}

// Updates the missions that ask for something the player has or has reached.
void checkMissions(Visit& visit, const happened::Changed&) {
    advance(visit, [](const auto&...) { return std::optional<std::int64_t>(); });
}

void countSale(Visit& visit, const happened::DishSold& sale) {
    countMission(visit, SERVE_GUESTS, 1);
    countMission(visit, SELL_DISHES, 1);
    countMission(visit, EARN_GOLD, std::max<std::int64_t>(sale.profit, 0));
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
    duties.hear(openLastingMissions);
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

void startMission(Visit& visit, int mission_id) {
    wire::SAddNewMission added;
    *added.mutable_mission_data() = renew(visit, visit.game.tables.st_mission.at(mission_id));
    visit.push(added);
}

void finishMission(Visit& visit, int mission_id) {
    advance(visit, [=](const MissionRow& row, std::int64_t) {
        return row.mission_id == mission_id ? std::optional(target(row)) : std::nullopt;
    });
}

void dropMissions(Visit& visit, int mission_class) {
    dropWhere(visit, [=](const auto& mission) { return mission.mission_class() == mission_class; });
}

void dropUnfinishedMission(Visit& visit, int mission_id) {
    dropWhere(visit, [=](const auto& mission) { return mission.mission_id() == mission_id && !mission.is_finsh(); });
}

std::vector<int> recipesAskedFor(Visit& visit) {
    std::vector<int> recipes;
    for (const auto& mission : visit.saved<save::Missions>().missions()) {
        const auto* row = mission.is_finsh() ? nullptr : visit.game.tables.st_mission.find(mission.mission_id());
        if (row && row->type_id == DISH_ON_MENU) recipes.push_back(int(row->param2));
    }
    return recipes;
}

void giveSideMission(Visit& visit, int mission_id) {
    if (const MissionRow* row = takeSideMission(visit, mission_id)) startMission(visit, row->mission_id);
}
