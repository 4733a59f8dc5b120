#include "app/MainUI/ResLevelUpLayer.h"

#include <algorithm>

#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/Announcements.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/story/StoryNode.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {
constexpr auto layerName = "ResLevelUpLayer";
constexpr int explainedLevels[] = {2, 3};
}  // namespace

void ResLevelUpLayer::announce(int level) {
    if (Node* former = Loop::current()->scene()->child(layerName)) former->removeFromParent();
    // The tutorial goes on from the popup's button, so during the tutorial the popup always comes.
    if (!WaitingLayer->getVisible() && RoleData->player_info.hasFinishedGuide()) return;
    Announcements->add(Announcements->restaurantLevel, [level] { open<ResLevelUpLayer>(level); });
}

ResLevelUpLayer::ResLevelUpLayer(int level) {
    setName(layerName);
    loadCentered("MainUI/Node_res_levelup");
    uimap.image("Image_bg").setOwnSize(true);
    uimap.image("Image_bg").load("UI/UplevelBg/" + std::to_string(level) + ".png");
    onWayOut(uimap["Button_OK"], [this, level] {
        removeFromParent();
        if (!StoryNode->last_story_id) QvEventCenter->DispichEvent(QvEvent::CheckGuideOnHome);
        if (edition().explainsByFilm && std::ranges::count(explainedLevels, level))
            CTGuideManage->addGuideSpineLayer(level);
    });
    after(0, [] { QvEventCenter->DispichEvent(QvEvent::CheckGuideOnHome); });  // the tutorial points at the button
    QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::uplevel);
}
