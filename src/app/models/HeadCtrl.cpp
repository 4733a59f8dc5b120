#include "app/models/HeadCtrl.h"

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "player.pb.h"

void HeadCtrl::init() {
    on<wire::SGetAllHeads>([](const auto& msg) {
        for (const auto& head : msg.head_datas()) DyHeadIcon->addHead(head);
    });
    on<wire::SNewHead>([](const auto& msg) { DyHeadIcon->addHead(msg.head_data()); });
    on<wire::SChangeIcon>([](const auto& msg) {
        RoleData->player_info.icon_id = msg.icon_id();
        QvEventCenter->DispichEvent(QvEvent::ChangeHeadIcon);
        QvEventCenter->DispichEvent(QvEvent::updatePlayer);
    });
}
