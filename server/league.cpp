// Contests, boards and the restaurant's grade. There is nobody to compete with yet.
#include "league.pb.h"
#include "server/world.h"

namespace {

constexpr int firstGrade = 1;

wire::SGetSelfDan getSelfDan(Visit&, const wire::CGetSelfDan&) {
    wire::SGetSelfDan reply;
    reply.set_dan(firstGrade);
    return reply;
}

wire::SGetSelfRank getSelfRank(Visit&, const wire::CGetSelfRank& request) {
    wire::SGetSelfRank reply;
    reply.set_rank_type(request.rank_type());
    reply.set_dan(firstGrade);
    return reply;
}

wire::SGetRankList getRankList(Visit&, const wire::CGetRankList& request) {
    wire::SGetRankList reply;
    reply.set_type(request.type());
    return reply;
}

const Domain domain("league", [](Duties& duties) {
    duties.answer(getSelfDan);
    duties.answer(getSelfRank);
    duties.answer(getRankList);
});

}  // namespace
