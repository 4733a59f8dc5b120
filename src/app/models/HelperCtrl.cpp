#include "app/models/HelperCtrl.h"

#include "app/DataCenter/DyHelper.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "error_message.pb.h"
#include "player.pb.h"

void HelperCtrl::init() {
    on<wire::SGetHelpReward>([](const auto& msg) {
        if (msg.ret() != wire::SUCCESS) return;
        DyHelper->setHelpRewardOfId(msg.help_id());
        QvEventCenter->DispichEvent(QvEvent::UpdateHelperShow, msg.help_id());
    });
}
