#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/DyAd.h"
#include "app/DataCenter/DyLeague.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/LeagueEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "league.pb.h"
#include "rules/formulas/Boards.h"

namespace {

// Handles the messages about ranking boards and grades.
struct RankCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<RankCtrl>);

}  // namespace

void RankCtrl::init() {
    on<wire::SGetRankList>([](const auto& msg) { QvEventCenter->DispichEvent(QvEvent::GetRankList, msg); });
    on<wire::SGetSelfRank>([](const wire::SGetSelfRank& msg) {
        if (msg.rank_type() == DyAd->contestThatCounts()) DyAd->selfRank = msg.rank();
        if (msg.rank_type() == boards::league) {
            DyLeague->infoData.rank = msg.rank();
            DyLeague->infoData.rank_count = msg.count();
        }
        QvEventCenter->DispichEvent(QvEvent::GetSelfRank, msg);
    });
    on<wire::STollgateRankUp>([](const auto&) {});
    on<wire::SGetSelfDan>([](const wire::SGetSelfDan& msg) {
        CTRankData->selfDan = msg.has_dan() ? msg.dan() : 1;
        QvEventCenter->DispichEvent(QvEvent::GetSelfDan, CTRankData->selfDan);
    });
    on<wire::SDanChange>([](const wire::SDanChange& msg) {
        CTRankData->selfDan = msg.dan();
        QvEventCenter->DispichEvent(QvEvent::UpdateSelfDan, msg.dan());
        QvEventCenter->DispichEvent(QvEvent::UpdateHomeSelfDan, msg.dan());
    });
}
