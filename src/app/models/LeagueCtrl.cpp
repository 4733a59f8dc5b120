#include "app/DataCenter/DyLeague.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/LeagueEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/LeagueTexts.h"
#include "league.pb.h"

namespace {

// Handles the messages about the league of the day.
struct LeagueCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<LeagueCtrl>);

}  // namespace

void LeagueCtrl::init() {
    on<wire::SGetThemeLeagueInfo>([](const wire::SGetThemeLeagueInfo& msg) {
        if (msg.ret() != wire::SUCCESS) return;
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeague);
    });
    on<wire::SThemeLeagueSubmit>([](const wire::SThemeLeagueSubmit& msg) {
        if (msg.ret() == wire::NOT_OPEN) return MoveMessage->show(Language->leagueui.not_open_league);
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        DyLeague->addInfoData(msg);
        QvEventCenter->DispichEvent(QvEvent::updateThemeLeagueSubmit);
    });
}
