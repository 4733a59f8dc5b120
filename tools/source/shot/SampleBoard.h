#pragma once

#include "Sample.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/LeagueEvents.h"
#include "league.pb.h"

// Stands in for the server: sends a board of a thousand players, and the player's own place on it.
inline void answerWithSampleBoard(int id, std::int64_t best, int ownPlace) {
    wire::SGetRankList list;
    list.set_type(id);
    list.set_count(1000);
    for (const char* name : {"별빛정원", "왕꼬리회관", "꾹꾹이만두", "살랑살랑레스토랑", "골골찻집", "뼈다귀네",
                             "달밤포차", "킁킁밥상", "수염국수"}) {
        auto& row = *list.add_rank_data();
        const int place = list.rank_data_size();
        row.set_rank(place);
        row.set_name(place == ownPlace ? RoleData->player_info.name : said(name));
        row.set_icon(place == ownPlace ? RoleData->player_info.icon_id : 6000 + place);
        row.set_level(55 - 4 * place);
        row.set_dan(CTRankData->selfDan);
        row.set_score(best - best * (place - 1) / 10);
    }
    QvEventCenter->DispichEvent(QvEvent::GetRankList, list);

    wire::SGetSelfRank own;
    own.set_rank_type(id);
    own.set_rank(ownPlace);
    own.set_count(list.count());
    own.set_score(ownPlace <= list.rank_data_size() ? list.rank_data(ownPlace - 1).score() : best / 4);
    own.set_dan(CTRankData->selfDan);
    QvEventCenter->DispichEvent(QvEvent::GetSelfRank, own);
}
