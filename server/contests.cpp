// The two contests among the activities: points in a chapter, and the week's profit. Their ranks are paid by mail.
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

constexpr int neighbourProfit = 60;  // an hour, times the restaurant's level
constexpr int hoursANeighbourPoint = 6;

// Weeks begin on Monday; day 0 was a Thursday.
int weekOf(const World& game, std::int64_t time) { return days::weekOf(game.dayOf(time)); }

// Who has scored. Neighbours score steadily, by the size of their restaurant.
template <class ScoreOf>
Standings boardOf(Transaction& transaction, std::int64_t neighbourScore, ScoreOf scoreOf) {
    neighbours(transaction);
    const Players& players = transaction.game.players;
    Standings board;
    for (const int id : players.ids()) {
        const save::Player player = players.load(id);
        const std::int64_t score = isNeighbour(transaction, id) ? neighbourScore * player.restaurant().level()
                                                                : scoreOf(player, players.saved<save::Activities>(id));
        if (score > 0) board.push_back({id, score});
    }
    sortBestFirst(board);
    return board;
}

Standings chapterBoard(Transaction& transaction, const Activity& contest, std::int64_t time) {
    const ActivityFile& file = contest.file;
    const auto hours = (std::min(time, file.endOfPlay(file.startTime)) - file.startTime) / secondsAnHour;
    return boardOf(transaction, hours / hoursANeighbourPoint, [&](const auto& player, const auto& saved) {
        const auto points = std::ranges::find(player.props(), ASSIGN_CHAPTER_EPTID, &wire::PropItemData::prop_id);
        return saved.points_of() == contest.id && points != player.props().end() ? points->num() : 0;
    });
}

Standings businessBoard(Transaction& transaction, std::int64_t time) {
    const World& game = transaction.game;
    const int hours = days::weekdayOf(game.dayOf(time)) * 24 + hourOfDay(game, time);
    return boardOf(transaction, hours * neighbourProfit, [&](const auto&, const auto& saved) {
        return saved.profit_week() == weekOf(game, time) ? saved.profit() : 0;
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
    const int week = weekOf(visit.game, visit.game.now());
    saved.set_profit((saved.profit_week() == week ? saved.profit() : 0) + sale.profit);
    saved.set_profit_week(week);
}

// Calls `pay` with every real player on the board, and the place.
template <class Pay>
void payOut(Transaction& transaction, const Standings& board, Pay pay) {
    int place = 0;
    for (const Standing& standing : board) {
        ++place;
        if (!isNeighbour(transaction, standing.player_id)) pay(transaction.visit(standing.player_id), place);
    }
}

void settleBusiness(Transaction& transaction, std::int64_t due) {
    if (!servesEdition("China")) return;  // no other edition shows it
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

// Those whose playing has ended since the midnight before.
void settleChapters(Transaction& transaction, std::int64_t due) {
    for (const Activity& contest : activitiesAt(transaction.game, due - 1)) {
        const auto end = contest.file.endOfPlay(contest.file.startTime);
        if (contest.type != ASSIGN_CHAPTER || end > due || end <= due - secondsADay) continue;
        payOut(transaction, chapterBoard(transaction, contest, due),
               [&](Visit& visit, int place) { payChapterRank(visit, contest.file, place); });
    }
}

const Domain domain("contests", [](Duties& duties) {
    duties.hear(enterContestants);
    duties.hear(countProfit);
    duties.at(Schedule::weekly(Schedule::MONDAY, 0), "contests.business", settleBusiness);
    duties.at(Schedule::daily(0), "contests.chapters", settleChapters);
});

}  // namespace
