#include "app/MainUI/ResLevelUpLayer.h"

#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/QVutil.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/StoryNode.h"
#include "app/public/WayOut.h"
#include "engine/ui/Image.h"
#include "player.pb.h"

namespace {

// In Japan the tutorial is over when the restaurant gets here.
constexpr int lastTaughtLevel = 3;

void endTutorial() {
    auto& guide = RoleData->player_info.guide;
    if (std::exchange(guide, CTGuideManageModule::Finished) == CTGuideManageModule::Finished) return;
    wire::CSetGuide request;
    request.set_guide(guide);
    NetEngine->sendMessage(request);
}

}  // namespace

ResLevelUpLayer::ResLevelUpLayer(int level) {
    loadCentered("MainUI/Node_res_levelup");
    uimap.image("Image_bg").setOwnSize(true);
    uimap.image("Image_bg").load("UI/UplevelBg/" + std::to_string(level) + ".png");
    onWayOut(uimap["Button_OK"], [this, level] {
        removeFromParent();
        if (!StoryNode->last_story_id) QvEventCenter->DispichEvent(QvEvent::CheckGuideOnHome);
        if (QVutil->isJapan() && (level == 2 || level == lastTaughtLevel)) CTGuideManage->addGuideSpineLayer(level);
    });
    if (!QVutil->isJapan()) return;
    QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::uplevel);
    if (level == lastTaughtLevel) endTutorial();
}
