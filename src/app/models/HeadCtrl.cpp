#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/models/MessageHandlers.h"
#include "player.pb.h"

namespace {

// Handles the messages about the player's head icons, and about his name.
struct HeadCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<HeadCtrl>);

}  // namespace

void HeadCtrl::init() {
    on<wire::SGetAllHeads>([](const auto& msg) {
        for (const auto& head : msg.head_datas()) DyHeadIcon->addHead(head);
    });
    on<wire::SNewHead>([](const auto& msg) { DyHeadIcon->addHead(msg.head_data()); });
    on<wire::SChangeIcon>([](const auto& msg) { DyHeadIcon->wear(msg.icon_id()); });
    onSuccess<wire::SSetIcon>([](const auto&) {
        if (const auto* asked = NetEngine->answeredRequest<wire::CSetIcon>()) DyHeadIcon->wear(asked->icon());
    });
    onSuccess<wire::SSetName>([](const auto&) {
        const auto* asked = NetEngine->answeredRequest<wire::CSetName>();
        if (!asked) return;
        RoleData->player_info.name = asked->name();
        QvEventCenter->DispichEvent(QvEvent::ChangeName);
    });
}
