// The two contests among the activities: for points in a chapter, and for the week's profit. The prizes for the places
// come by mail.
#include <algorithm>

#include "engine/Strings.h"
#include "rules/Days.h"
#include "server/activities.h"
#include "server/activities_save.pb.h"
#include "server/boards.h"
#include "server/edition.h"
#include "server/mails.h"
#include "server/neighbours.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

// Neighbours are made-up players (server/neighbours.h). How much they score grows with the level of their restaurant.
constexpr int neighbourProfit = 60;      // profit an hour, for each level
constexpr int hoursANeighbourPoint = 6;  // until a neighbour gets one more point for each level
// The neighbours' results, in percent of a player's last one. The weakest reaches `slowest`, each other one a `step`
// more, and the best a little over 100. So a player who does as well as last time finds one neighbour ahead, a
// different one each time.
constexpr int slowest = 40, step = 6;

// Weeks begin on Monday; day 0 was a Thursday.
int weekOf(const World& game, std::int64_t time) { return days::weekOf(game.dayOf(time)); }

struct Result {
    std::int64_t now, last;
    std::int64_t reached = 0;  // when the player reached his present score
};

// One contest, `hours` after its beginning. `length` is its whole time in hours.
struct Course {
    int number;  // the round of the activity, or the week
    std::int64_t begin;
    std::int64_t hours, length;
    std::int64_t byLevel;  // what a neighbour scores in the whole contest, for each level of the restaurant
};

// The board of all who have scored. Neighbours score steadily: by the level of their restaurant, or more to keep pace
// with the players. The lowest last result among active players sets the pace, so that one player's success doesn't
// lift the neighbours above the others.
template <class ResultOf>
Standings boardOf(Transaction& transaction, const Course& course, ResultOf resultOf) {
    const auto village = neighbours(transaction);
    const Players& players = transaction.game.players;
    Standings board;
    std::vector<std::int64_t> lastResults;
    for (const int id : players.ids()) {
        if (isNeighbour(transaction, id)) continue;
        const save::Player player = players.load(id);
        const Result result = resultOf(player, players.saved<save::Activities>(id));
        if (result.now > 0) board.push_back({id, result.now, result.reached});
        const bool isAbout = transaction.game.lastHeardOf(player) >= course.begin;
        if (result.now > 0 || (result.last > 0 && isAbout)) lastResults.push_back(result.last);
    }
    const std::int64_t pace = lastResults.empty() ? 0 : std::ranges::min(lastResults);
    for (int place = 0; const int id : village) {
        const int share = slowest + step * ((course.number + place++) % std::ssize(village));
        const std::int64_t usual = course.byLevel * players.load(id).restaurant().level();
        const std::int64_t inAll = std::max(usual, pace * share / 100), score = inAll * course.hours / course.length;
        if (score <= 0) continue;
        const std::int64_t hours = (score * course.length + inAll - 1) / inAll;  // until he reached the score
        board.push_back({id, score, course.begin + hours * secondsAnHour});
    }
    sortBestFirst(board);
    return board;
}

std::int64_t pointsOf(const save::Player& player) {
    const auto points = std::ranges::find(player.props(), ASSIGN_CHAPTER_EPTID, &wire::PropItemData::prop_id);
    return points == player.props().end() ? 0 : points->num();
}

// Neighbours score no more after the last second of play. Missions still bring players points after that, until the
// prizes are paid at midnight.
Standings chapterBoard(Transaction& transaction, const Activity& contest, std::int64_t time) {
    const ActivityFile& file = contest.file;
    const std::int64_t end = file.endOfPlay(file.startTime);
    const bool isPaid = transaction.game.dayOf(time - 1) > transaction.game.dayOf(end - 1);
    const Course course{.number = contest.round(),
                        .begin = file.startTime,
                        .hours = (std::min(time, end - 1) - file.startTime) / secondsAnHour,
                        .length = std::max(file.activeday, 1),
                        .byLevel = file.activeday / hoursANeighbourPoint};
    return boardOf(transaction, course, [&](const auto& player, const auto& saved) {
        const std::int64_t points = pointsOf(player);
        if (saved.points_of() != contest.id) return Result{0, points};
        return Result{isPaid ? saved.final_points() : points, saved.last_points(), saved.points_reached()};
    });
}

Standings businessBoard(Transaction& transaction, std::int64_t time) {
    const World& game = transaction.game;
    const int week = weekOf(game, time);
    const std::int64_t hours = days::weekdayOf(game.dayOf(time)) * 24 + hourOfDay(game, time);
    const Course course{.number = week,
                        .begin = (time / secondsAnHour - hours) * secondsAnHour,
                        .hours = hours,
                        .length = 7 * 24,
                        .byLevel = 7 * 24 * neighbourProfit};
    return boardOf(transaction, course, [=](const auto&, const auto& saved) {
        if (saved.profit_week() == week) return Result{saved.profit(), saved.last_profit(), saved.profit_reached()};
        return Result{0, saved.profit_week() == week - 1 ? saved.profit() : 0};
    });
}

void enterContestants(Visit& visit, const BoardWanted& wanted) {
    if (wanted.id == RANK_PROTO_ID) wanted.board = businessBoard(visit.transaction, visit.game.now());
    if (wanted.id != ASSIGN_CHAPTER_RANKID) return;
    for (const Activity& activity : runningActivities(visit)) {
        if (activity.type == ASSIGN_CHAPTER) wanted.board = chapterBoard(visit.transaction, activity, visit.game.now());
    }
}

void countProfit(Visit& visit, const happened::DishSold& sale) {
    auto& saved = visit.saved<save::Activities>();
    if (const int week = weekOf(visit.game, visit.game.now()); saved.profit_week() != week) {
        saved.set_last_profit(saved.profit_week() == week - 1 ? saved.profit() : 0);
        saved.set_profit(0);
        saved.set_profit_week(week);
    }
    saved.set_profit(saved.profit() + sale.profit);
    saved.set_profit_reached(visit.game.now());
}

// Notes the time at which the player's points change, by a dish or a mission. Points that come after the prizes were
// paid no longer count.
void notePoints(Visit& visit, const happened::Changed&) {
    const std::int64_t points = pointsOf(visit.player);
    auto& saved = visit.saved<save::Activities>();
    if (saved.points_seen() == points || saved.final_points()) return;
    saved.set_points_seen(points);
    saved.set_points_reached(visit.game.now());
}

// Calls `pay` with every real player on the board, and the place.
template <class Pay>
void payOut(Transaction& transaction, const Standings& board, Pay pay) {
    for (const auto& [id, score, reached] : board) {
        if (!isNeighbour(transaction, id)) pay(transaction.visit(id), placeOf(board, id));
    }
}

void settleBusiness(Transaction& transaction, std::int64_t due) {
    if (!servedEdition().hasWeeklyContest) return;
    payOut(transaction, businessBoard(transaction, due - 1), [](Visit& visit, int place) {
        for (const auto& band : visit.game.tables.st_activity_manage_game) {
            if (place < band.rank_min || place > band.rank_max) continue;
            sendMail(visit, {band.title, engine::formatText(band.mail_word, place), rewardsOf(visit, band.reward_id)});
        }
    });
}

void payChapterRank(Visit& visit, const ActivityFile& file, int place) {
    for (const auto& band : file.bands) {
        if (place < band.RANKmin || place > band.RANKmax) continue;
        Letter letter{"판매 대회",
                      engine::formatText(visit.game.say("판매 대회에서 %d위를 했어요! 수고 많았어요."), place)};
        for (const Reward& item : band.rewards) letter.rewards.push_back(reward(item));
        sendMail(visit, letter);
    }
}

// Pays the prizes of contests in which play has ended since the previous midnight.
void settleChapters(Transaction& transaction, std::int64_t due) {
    for (const Activity& contest : transaction.game.activities.runningAt(due - 1)) {
        const auto end = contest.file.endOfPlay(contest.file.startTime);
        if (contest.type != ASSIGN_CHAPTER || end > due || end <= due - secondsADay) continue;
        payOut(transaction, chapterBoard(transaction, contest, due), [&](Visit& visit, int place) {
            visit.saved<save::Activities>().set_final_points(pointsOf(visit.player));
            payChapterRank(visit, contest.file, place);
        });
    }
}

const Domain domain("contests", [](Duties& duties) {
    duties.hear(enterContestants);
    duties.hear(countProfit);
    duties.hear(notePoints);
    duties.at(Schedule::weekly(Schedule::MONDAY, 0), "contests.business", settleBusiness);
    duties.at(Schedule::daily(0), "contests.chapters", settleChapters);
});

}  // namespace
