#include "app/models/LeagueCtrl.h"

#include "app/DataCenter/DyLeague.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/LeagueEvents.h"
#include "league.pb.h"

void LeagueCtrl::init() {
    on<wire::SGetThemeLeagueInfo>([](const wire::SGetThemeLeagueInfo& msg) {
        if (msg.ret() != wire::SUCCESS) return;
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeague);
    });
    on<wire::SThemeLeagueSubmit>([](const wire::SThemeLeagueSubmit& msg) {
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeagueSubmit);
    });
}
