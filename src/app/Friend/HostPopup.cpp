#include "app/Friend/HostPopup.h"

#include "app/DataCenter/PetData.h"
#include "app/Friend/FriendActions.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/MainScreenEvents.h"

using namespace engine;

namespace {

constexpr double shade = 76;  // the friend's restaurant stays in sight

int host() { return FriendData->On_FriendData ? FriendData->On_FriendData->player_id : 0; }

const Offer chatting(Ways::hostChat, [] { Ways::friendChat(host()); });
const Offer parting(Ways::hostDeletion, [] { partFrom({host()}); });
const Offer point(Ways::hostFriendPoint, [] { exchangePoint(host()); });

}  // namespace

HostPopup::HostPopup(std::string_view layout) : ScreenLayer(shade) {
    loadCentered(layout);
    closesOn("Button_close", atOnce);
    on(QvEvent::updateHomeFriendRedPoint, [this] {
        if (!FriendData->getFriendData(hostId())) removeFromParent();
    });
    const auto managers = FriendData->getFriendTeamData(MANAGER);
    if (managers.empty()) return;
    const auto portrait = IconPath->loadPetBigModle(managers.front().pet_id);
    uimap["Image_manager"].addChild(portrait);
    IconPath->changeAction(*portrait);
}

Ref<Panel> HostPopup::cover(const LayoutMap& content) {
    const auto panel = QVutil->createUILayer();
    content.root->setPosition(size().width / 2, size().height / 2);
    panel->addChild(content.root);
    addChild(panel);
    return panel;
}

int HostPopup::hostId() { return host(); }
