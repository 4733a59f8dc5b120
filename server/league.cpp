// The cooking league: a new theme every day, dishes for the judges, and prizes in the evening.
//
// The best attempt of the day counts, and its prizes come by mail at 21:00. The client only displays results. Both
// sides use the same formulas.
#include "rules/formulas/League.h"

#include <algorithm>
#include <set>

#include "engine/Strings.h"
#include "league.pb.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Recipes.h"
#include "server/boards.h"
#include "server/edition.h"
#include "server/league_save.pb.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

using Entry = save::League::Entry;

// In Japan any recipe may go into any slot, and the judges look at the recipe instead of the taste.
bool hasFreeSlots() { return servedEdition().leagueTakesAnyDish; }

// The theme of this day. The themes take turns. Null if there are none.
const ThemeLeagueRow* themeOf(const Tables& tables, int day) {
    const auto& themes = tables.st_theme_league;
    return themes.empty() ? nullptr : &themes.begin()[day % std::ssize(themes)];
}

void judge(const Tables& tables, const ThemeLeagueRow& theme, const wire::FoodData& dish, Entry& entry) {
    const MenuRow& recipe = tables.st_menu.at(dish.menu_id());
    const auto verdict = league::judge(&theme, recipe, kitchen::tastesOf(dish), dish.score(), hasFreeSlots());
    entry.set_score(entry.score() + verdict.score);
    entry.set_stars(entry.stars() + verdict.stars);
}

// Enters the neighbours, who are made-up players, if their restaurants are large enough for the league. They serve the
// dishes that they have of the theme's recipes.
void enterNeighbours(Transaction& transaction, const ThemeLeagueRow& theme, save::League& contest) {
    const auto slots = league::slotRecipes(theme);
    for (const int id : neighbours(transaction)) {
        const save::Player player = transaction.game.players.load(id);
        if (player.restaurant().level() < league::ctOpenLevel) continue;
        Entry entry;
        entry.set_player_id(id);
        for (const int menu_id : std::set(slots.begin(), slots.end())) {
            if (const auto* dish = findDish(player, menu_id, 1)) judge(transaction.game.tables, theme, *dish, entry);
        }
        if (entry.score() > 0) *contest.add_entries() = entry;
    }
}

save::League& todaysContest(Visit& visit) {
    auto& contest = visit.shared<save::League>();
    const int today = visit.game.today();
    if (contest.day() == today) return contest;
    contest.Clear();
    contest.set_day(today);
    if (const auto* theme = themeOf(visit.game.tables, today)) enterNeighbours(visit.transaction, *theme, contest);
    return contest;
}

Standings boardOf(const save::League& contest) {
    Standings board;
    for (const Entry& entry : contest.entries()) board.push_back({entry.player_id(), entry.score(), entry.reached()});
    sortBestFirst(board);
    return board;
}

void enterScores(Visit& visit, const BoardWanted& wanted) {
    if (wanted.id == boards::league) wanted.board = boardOf(todaysContest(visit));
}

// ---- requests ----

template <class Reply>
Reply stateOf(Visit& visit) {
    const auto* theme = themeOf(visit.game.tables, visit.game.today());
    const auto& contest = visit.shared<save::League>();
    const auto own = std::ranges::find(contest.entries(), visit.player_id, &Entry::player_id);
    const bool entered = contest.day() == visit.game.today() && own != contest.entries().end();
    Reply reply;
    reply.set_theme_id(theme ? theme->theme_id : 0);
    reply.set_score(entered ? int(own->score()) : 0);
    reply.set_star(entered ? own->stars() : 0);
    reply.set_rank(entered ? placeOf(boardOf(contest), visit.player_id) : 0);
    reply.set_rank_count(entered ? contest.entries_size() : 0);
    return reply;
}

wire::SGetThemeLeagueInfo getInfo(Visit& visit, const wire::CGetThemeLeagueInfo&) {
    return stateOf<wire::SGetThemeLeagueInfo>(visit);
}

// Sends the theme of the new day, as the client asks for it only at the login.
void announceTheme(Visit& visit, const happened::NewDay&) { visit.push(stateOf<wire::SGetThemeLeagueInfo>(visit)); }

// The league opens a little early, for clients whose clock is ahead, and closes exactly on time.
bool isOpen(const World& game) {
    const auto isOpenAt = [&](std::int64_t time) { return league::isOpenAt(hourOfDay(game, time)); };
    return isOpenAt(game.now()) || isOpenAt(game.now() + World::early);
}

Entry judgeAll(const Visit& visit, const ThemeLeagueRow& theme, const wire::CThemeLeagueSubmit& request) {
    const auto slots = league::slotRecipes(theme);
    std::set<int> filled;
    std::set<std::pair<int, int>> served;
    Entry entry;
    for (const auto& food : request.food_datas()) {
        const bool isSlot = food.pos() >= 1 && food.pos() <= std::ssize(slots);
        if (!isSlot || !filled.insert(food.pos()).second) throw Refused{wire::BAD_REQUEST};
        if (!hasFreeSlots() && slots[food.pos() - 1] != food.menu_id()) throw Refused{wire::BAD_REQUEST};
        if (!served.emplace(food.menu_id(), hasFreeSlots() ? 0 : food.gird_id()).second)
            throw Refused{wire::BAD_REQUEST};
        const auto* dish = findDish(visit.player, food.menu_id(), food.gird_id());
        if (!dish) throw Refused{wire::NOT_OWNED};
        checkMaterials(visit, *dish);
        judge(visit.game.tables, theme, *dish, entry);
    }
    if (filled.empty()) throw Refused{wire::BAD_REQUEST};
    return entry;
}

// Sends players who were overtaken their new place, if they are in the game.
void tellOvertaken(Visit& visit, const Standings& before, const Standings& after) {
    for (const auto& [id, score, reached] : before) {
        if (id == visit.player_id || !visit.game.session(id) || placeOf(before, id) == placeOf(after, id)) continue;
        Visit& overtaken = visit.other(id);
        overtaken.push(stateOf<wire::SGetThemeLeagueInfo>(overtaken));
    }
}

// Has the player's dishes judged. A worse try costs nothing: his best score and his most stars of the day count.
wire::SThemeLeagueSubmit submit(Visit& visit, const wire::CThemeLeagueSubmit& request) {
    const auto* theme = themeOf(visit.game.tables, visit.game.today());
    if (visit.player.restaurant().level() < league::ctOpenLevel) throw Refused{wire::LEVEL_TOO_LOW};
    if (!theme || !isOpen(visit.game)) throw Refused{wire::NOT_OPEN};
    const Entry judged = judgeAll(visit, *theme, request);

    save::League& contest = todaysContest(visit);
    const Standings standingsBefore = boardOf(contest);
    auto& entries = *contest.mutable_entries();
    const auto before = std::ranges::find(entries, visit.player_id, &Entry::player_id);
    Entry& best = before == entries.end() ? *entries.Add() : *before;
    best.set_player_id(visit.player_id);
    if (judged.score() > best.score()) best.set_reached(visit.game.now());
    best.set_score(std::max(best.score(), judged.score()));
    best.set_stars(std::max(best.stars(), judged.stars()));
    tellOvertaken(visit, standingsBefore, boardOf(contest));
    visit.tell(happened::LeagueEntered{theme->theme_id});
    return stateOf<wire::SThemeLeagueSubmit>(visit);
}

// ---- the evening ----

// Mails the reward for a place or a number of stars. It is that of the last band whose lower limit `figure` reaches.
// Upper limits don't matter, as Japan's stars go beyond the highest.
void award(Visit& visit, int figure, bool (*isBand)(const LeagueRewardRow&), int LeagueRewardRow::* from) {
    const LeagueRewardRow* earned = nullptr;
    for (const auto& band : visit.game.tables.st_league_reward) {
        if (isBand(band) && figure >= band.*from) earned = &band;
    }
    if (!earned) return;
    sendMail(visit,
             {earned->title, engine::formatText(earned->mail_word, figure), rewardsOf(visit, earned->reward_id)});
}

void settleDay(Transaction& transaction, std::int64_t due) {
    const auto& contest = transaction.shared<save::League>();
    if (contest.day() != transaction.game.dayOf(due)) return;
    const Standings board = boardOf(contest);
    for (const Entry& entry : contest.entries()) {
        if (isNeighbour(transaction, entry.player_id())) continue;
        Visit& visit = transaction.visit(entry.player_id());
        award(visit, placeOf(board, entry.player_id()), league::isRankBand, &LeagueRewardRow::rank_min);
        award(visit, entry.stars(), league::isStarBand, &LeagueRewardRow::star_min);
    }
}

const Domain domain("league", [](Duties& duties) {
    duties.answer(getInfo);
    duties.answer(submit);
    duties.hear(announceTheme);
    duties.hear(enterScores);
    duties.at(Schedule::daily(league::CLOSETIME), "league.day", settleDay);
});

}  // namespace
