#include "app/MainUI/RoleLevelUpLayer.h"

#include <algorithm>

#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/RoleData.h"
#include "app/public/QvSound.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"

using namespace engine;

namespace {

constexpr double checkTime = 1, shieldWidth = 180;

bool hasScreenOpen(const Node& node) {
    return std::ranges::any_of(node.children(), [](const Ref<Node>& child) {
        return child->isVisible() && (dynamic_cast<const ScreenLayer*>(child.get()) || hasScreenOpen(*child));
    });
}

}  // namespace

RoleLevelUpLayer::RoleLevelUpLayer(int last_level, int level) {
    loadCentered("GeneralUIall/MoveMessageNode");
    uimap.get<DigitLabel>("AtlasLabel_oldLevel").setText(std::to_string(last_level));
    for (const char* reached : {"AtlasLabel_newLevel", "AtlasLabel_reached"})
        uimap.get<DigitLabel>(reached).setText(std::to_string(level));
    Node& onShield = uimap["AtlasLabel_newLevel"];
    onShield.setScale(std::min(onShield.scale().x, shieldWidth / onShield.size().width));
    uimap["Text"].setVisible(false);  // the line about energy, which players don't have
    uimap.widget("Image").setTouchEnabled(true);
    closesOn(backKey);
    onTap([this] { dismiss(); });
    QvSound->playUISound("UI_shengji");
    showEffect();
}

void RoleLevelUpLayer::watch(Node& mainScene) {
    mainScene.every(checkTime, [last_level = RoleData->player_info.level]() mutable {
        const auto& player = RoleData->player_info;
        if (player.level <= last_level || !player.hasFinishedGuide() || FriendData->Own_MapAdorn) return;
        if (hasScreenOpen(*Loop::current()->scene())) return;
        open<RoleLevelUpLayer>(std::exchange(last_level, player.level), player.level);
    });
}
