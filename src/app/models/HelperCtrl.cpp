#include "app/DataCenter/DyHelper.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/items/RewardTip.h"
#include "error_message.pb.h"
#include "player.pb.h"
#include "rules/formulas/Player.h"

namespace {

// Handles the messages about the rewards of the help screens, one for each screen.
struct HelperCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<HelperCtrl>);

}  // namespace

void HelperCtrl::init() {
    on<wire::SGetHelpReward>([](const auto& msg) {
        if (msg.ret() != wire::SUCCESS) return;
        DyHelper->setHelpRewardOfId(msg.help_id());
        QvEventCenter->DispichEvent(QvEvent::UpdateHelperShow, msg.help_id());
        // Shown here and not by the help buttons, as one screen may have several of them at a time.
        RewardTip->addToShow(RW_PROP, PROP_BLUE_DIAMOND_ID, player::helpReward);
    });
}
