#include "app/Spare/RewardAlert.h"

#include "app/public/items/RewardCells.h"
#include "engine/ui/Text.h"

namespace {
constexpr RewardRowShape rewardRow{.gap = 32, .widest = 550, .centered = true};
}

RewardAlert::RewardAlert(const std::vector<Reward>& rewards, const std::string& name, const std::string& msg) {
    loadCentered("GeneralUIall/GeneralUIView_rewardConfirm");
    const auto row = engine::make<Node>();
    row->setPosition(uimap["ProjectNode_rewardIcon"].position());
    uimap["ProjectNode_rewardIcon"].removeFromParent();
    uimap.root->addChild(row);
    showRewards(*row, rewards, rewardRow);
    uimap.text("Text_name_N").setText(name);
    uimap.text("Text_tip_N").setText(msg);
    closesOn("Button_OK");
    showEffect();
}
