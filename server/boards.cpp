// The ranking boards, and the weekly rating that moves restaurants from grade to grade.
//
// A board is made when a player opens it: the domain that keeps its scores listens for BoardWanted. Guests' reviews
// raise the popularity. Grades change on Friday at 21:00, for those who played in that week, and every fourth Friday
// ends a season.
#include "server/boards.h"

#include <algorithm>
#include <limits>

#include "engine/Strings.h"
#include "league.pb.h"
#include "rules/Days.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/League.h"
#include "server/boards_save.pb.h"
#include "server/guests_save.pb.h"
#include "server/mails.h"
#include "server/missions.h"
#include "server/neighbours.h"
#include "server/recipes.h"
#include "server/rewards.h"
#include "server/stories_save.pb.h"
#include "server/world.h"

namespace {

constexpr int firstGrade = 1;

bool isAhead(const Standing& one, const Standing& other) {
    return std::pair(-one.score, one.reached) < std::pair(-other.score, other.reached);
}

// Neighbours are made-up players without guests. They count as selling one of each dish on their menu every hour.
save::Finance financeOfNeighbour(World& game, const save::Player& player, std::int64_t time) {
    const auto hours = hourOfDay(game, time) + 1;
    save::Finance finance;
    for (const auto& dish : player.menu()) {
        finance.set_turnover(finance.turnover() + hours * dish.sale_gold());
        finance.set_cost(finance.cost() + hours * materialCost(game.tables, player, dish.menu_id(), dish.gird_id()));
    }
    return finance;
}

save::Finance financeAt(Transaction& transaction, const save::Player& player, std::int64_t time) {
    World& game = transaction.game;
    const int id = player.info().player_id();
    if (isNeighbour(transaction, id)) return financeOfNeighbour(game, player, time);
    const auto finance = game.players.saved<save::Finance>(id);
    return finance.day() == game.dayOf(time) ? finance : save::Finance();
}

// Neighbours have no guests to tell them stories. They count as having heard three for every four levels.
int storiesHeard(Transaction& transaction, const save::Player& player) {
    const int id = player.info().player_id();
    if (isNeighbour(transaction, id)) return player.restaurant().level() * 3 / 4;
    return transaction.game.players.saved<save::Stories>(id).heard_size();
}

std::int64_t scoreOf(Transaction& transaction, const save::Player& player, int board, std::int64_t time) {
    switch (board) {
        case boards::popularity:
            return player.popularity();
        case boards::income:
            return financeAt(transaction, player, time).turnover();
        case boards::profit: {
            const auto finance = financeAt(transaction, player, time);
            return finance.turnover() - finance.cost() - finance.pay();
        }
        case boards::pets:
            return player.pets_size();
        case boards::recipes:
            return player.recipes_size();
        case boards::stories:
            return storiesHeard(transaction, player);
    }
    std::int64_t favour = 0;
    for (const auto& pet : player.pets()) favour += pet.level();
    return favour;
}

// The scores of all restaurants in this grade, or in any if `grade` is 0.
Standings byFigures(Transaction& transaction, int board, int grade, std::int64_t time) {
    neighbours(transaction);
    Standings all;
    for (const int id : transaction.game.players.ids()) {
        if (grade && gradeOf(transaction, id) != grade) continue;
        all.push_back({id, scoreOf(transaction, transaction.game.players.load(id), board, time)});
    }
    return all;
}

void enterFigures(Visit& visit, const BoardWanted& wanted) {
    if (const auto ofGrade = boards::gradeBoardOf(wanted.id))
        wanted.board = byFigures(visit.transaction, ofGrade->board, ofGrade->grade, visit.game.now());
    else if (wanted.id >= boards::popularity && wanted.id <= boards::stories)
        wanted.board = byFigures(visit.transaction, wanted.id, 0, visit.game.now());
}

// ---- requests ----

wire::SGetRankList firstPlaces(Visit& visit, const Standings& board) {
    wire::SGetRankList list;
    list.set_count(int(board.size()));
    for (const auto& [id, score, reached] : board) {
        if (list.rank_data_size() == boards::listed) break;
        const wire::PlayerInfo info = visit.game.players.load(id).info();
        auto& row = *list.add_rank_data();
        row.set_rank(placeOf(board, id));
        row.set_score(score);
        row.set_player_id(id);
        row.set_name(info.name());
        row.set_icon(info.icon_id());
        row.set_level(info.level());
        row.set_dan(gradeOf(visit.transaction, id));
    }
    return list;
}

// A board that is kept for everyone who looks at it, as making one reads every player. It is made anew once something
// is stored or the second is over.
struct Board {
    Standings standings;
    wire::SGetRankList first;
};
struct BoardsOfTheMoment {
    std::pair<std::int64_t, std::uint64_t> moment;
    std::map<int, Board> boards;
};

const Board& boardNow(Visit& visit, int board_id) {
    auto& known = visit.game.passing<BoardsOfTheMoment>();
    const std::pair moment(visit.game.now(), visit.game.players.version());
    if (known.moment != moment) known = {moment, {}};
    if (const auto board = known.boards.find(board_id); board != known.boards.end()) return board->second;
    Board board{standings(visit, board_id), {}};
    board.first = firstPlaces(visit, board.standings);
    return known.boards[board_id] = std::move(board);
}

wire::SGetSelfDan getSelfDan(Visit& visit, const wire::CGetSelfDan&) {
    wire::SGetSelfDan reply;
    reply.set_dan(gradeOf(visit.transaction, visit.player_id));
    return reply;
}

wire::SGetSelfRank getSelfRank(Visit& visit, const wire::CGetSelfRank& request) {
    using Limits = std::numeric_limits<std::int32_t>;
    const Standings& board = boardNow(visit, request.rank_type()).standings;
    const int place = placeOf(board, visit.player_id);
    wire::SGetSelfRank reply;
    reply.set_rank_type(request.rank_type());
    reply.set_rank(place);
    reply.set_count(int(board.size()));
    if (place) reply.set_score(int(std::clamp<std::int64_t>(board[place - 1].score, Limits::min(), Limits::max())));
    reply.set_dan(gradeOf(visit.transaction, visit.player_id));
    return reply;
}

wire::SGetRankList getRankList(Visit& visit, const wire::CGetRankList& request) {
    wire::SGetRankList reply = boardNow(visit, request.type()).first;
    reply.set_type(request.type());
    return reply;
}

// ---- the end of the week ----

// Returns the restaurant's new grade. A restaurant that rises can skip grades that ask for nothing but popularity.
int gradeAfter(const Tables& tables, int grade, int popularity, int place, int boardSize) {
    const auto& grades = tables.st_league_rank;
    const auto rises = [&](int from, int place) {
        return grades.find(from + 1) && league::meetsPromotion(grades.at(from), popularity, place, boardSize);
    };
    if (!rises(grade, place)) return grade - league::meetsDemotion(grades.at(grade), place, boardSize);
    while (grades.at(grade++).if_jump && rises(grade, 0)) continue;
    return grade;
}

void rate(Visit& visit, int grade, int place, int boardSize) {
    const Tables& tables = visit.game.tables;
    sendMail(visit, {tables.text("mail_rank_reward_tittle"),
                     engine::formatText(tables.text("mail_rank_reward_context"), visit.player.info().name()),
                     rewardsOf(visit, tables.st_league_rank.at(grade).grade_reward)});

    wire::SDanChange change;
    change.set_dan(gradeAfter(tables, grade, visit.player.popularity(), place, boardSize));
    if (change.dan() == grade) return;
    visit.saved<save::Grade>().set_grade(change.dan());
    visit.push(change);
}

// The season's reward waits on the page with the rules of the grades until the player claims it. If he hasn't when the
// next season ends, it comes by mail.
void endSeason(Visit& visit) {
    if (visit.player.restaurant().level() < league::ctOpenLevel) return;
    const int mission_id = visit.game.tables.constant("rank_mission_ID");
    startMission(visit, mission_id);
    finishMission(visit, mission_id);
}

// Players who stayed away for the whole week aren't rated and keep their grade. The season's reward goes to those who
// played in any of its weeks. The boards count as they were just before the week ended.
void settleWeek(Transaction& transaction, std::int64_t due) {
    std::map<int, Standings> boardOfGrade;
    for (const int id : transaction.game.players.ids()) {
        if (isNeighbour(transaction, id)) continue;
        const std::int64_t away = due - transaction.game.lastHeardOf(transaction.game.players.load(id));
        if (league::endsSeason(due) && away < league::season) endSeason(transaction.visit(id));
        if (away >= league::week) continue;
        const int grade = gradeOf(transaction, id);
        Standings& board = boardOfGrade[grade];
        if (board.empty()) {
            board = byFigures(transaction, boards::income, grade, due - 1);
            sortBestFirst(board);
        }
        rate(transaction.visit(id), grade, placeOf(board, id), int(board.size()));
    }
}

const Domain domain("boards", [](Duties& duties) {
    duties.answer(getSelfDan);
    duties.answer(getSelfRank);
    duties.answer(getRankList);
    duties.hear(enterFigures);
    duties.at(Schedule::weekly(Schedule::FRIDAY, league::CLOSETIME), "boards.week", settleWeek);
});

}  // namespace

Standings standings(Visit& visit, int board_id) {
    Standings board;
    visit.tell(BoardWanted{board_id, board});
    sortBestFirst(board);
    return board;
}

void sortBestFirst(Standings& board) { std::ranges::stable_sort(board, isAhead); }

int placeOf(const Standings& board, int player_id) {
    const auto own = std::ranges::find(board, player_id, &Standing::player_id);
    if (own == board.end()) return 0;
    return int(std::ranges::count_if(board, [&](const Standing& other) { return isAhead(other, *own); })) + 1;
}

// A neighbour's grade is the first whose `popularity_need` he doesn't reach.
int gradeOf(Transaction& transaction, int player_id) {
    const World& game = transaction.game;
    if (!isNeighbour(transaction, player_id))
        return std::max(game.players.saved<save::Grade>(player_id).grade(), firstGrade);
    const int popularity = game.players.load(player_id).popularity();
    for (const auto& grade : game.tables.st_league_rank) {
        if (popularity < grade.popularity_need) return grade.grade_id;
    }
    return game.tables.st_league_rank.back().grade_id;
}

int hourOfDay(const World& game, std::int64_t time) { return int((time / secondsAnHour + game.settings.zone) % 24); }
