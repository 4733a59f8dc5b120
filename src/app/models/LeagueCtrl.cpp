#include "app/models/LeagueCtrl.h"

#include "app/DataCenter/DyLeague.h"
#include "app/Language.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/LeagueEvents.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/LeagueTexts.h"
#include "league.pb.h"

void LeagueCtrl::init() {
    on<wire::SGetThemeLeagueInfo>([](const wire::SGetThemeLeagueInfo& msg) {
        if (msg.ret() != wire::SUCCESS) return;
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeague);
    });
    on<wire::SThemeLeagueSubmit>([](const wire::SThemeLeagueSubmit& msg) {
        // The page sends nothing outside the league's hours: these dishes have come too late.
        if (msg.ret() == wire::NOT_OPEN) return Alert->show(Language->leagueui.over_for_today);
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeagueSubmit);
    });
}
