#include "app/MainUI/RoleLevelUpLayer.h"

#include <utility>

#include "app/DataCenter/RoleData.h"
#include "app/public/Announcements.h"
#include "app/public/QvSound.h"
#include "engine/ui/Bars.h"

using namespace engine;

RoleLevelUpLayer::RoleLevelUpLayer(int last_level, int level) {
    loadCentered("GeneralUIall/MoveMessageNode");
    uimap.get<DigitLabel>("AtlasLabel_oldLevel").setText(std::to_string(last_level));
    uimap.get<DigitLabel>("AtlasLabel_newLevel").setText(std::to_string(level));
    uimap.widget("Image").setTouchEnabled(true);
    closesOn(backKey, tapAnywhere);
    QvSound->playUISound("UI_shengji");
    showEffect();
}

void RoleLevelUpLayer::check() {
    const auto& player = RoleData->player_info;
    if (player.level <= RoleData->last_level || !player.hasFinishedGuide()) return;
    Announcements->add(Announcements->playerLevel, [level = player.level] {
        open<RoleLevelUpLayer>(std::exchange(RoleData->last_level, level), level);
    });
}
