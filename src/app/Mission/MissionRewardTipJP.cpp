#include "app/Mission/MissionRewardTipJP.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/events/MissionEvents.h"
#include "app/public/QvSound.h"
#include "app/public/RewardStrip.h"
#include "app/public/RewardTip.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {
constexpr int clerks = 5;
constexpr double stay_t = 2;  // at least
constexpr std::int64_t z = 200;
}  // namespace

MissionRewardTipModule::MissionRewardTipModule() {
    listening.on(QvEvent::showMissionRewards, [this](const std::vector<Reward>& rewards) {
        for (const Reward& reward : rewards) addToShow(reward);
    });
    listening.on(QvEvent::Restarting, [this] { rewards_array.clear(); });
}

void MissionRewardTipModule::addToShow(const Reward& reward) {
    rewards_array.push_back(reward);
    if (!is_show) checkArray();
}

void MissionRewardTipModule::checkArray() {
    is_show = true;
    while (!rewards_array.empty()) {
        const Reward next = rewards_array.front();
        rewards_array.pop_front();
        if (show(next)) return;
        log("a mission's reward can't be shown: kind {}, id {}", next.reward_type, next.item_id);
    }
    is_show = false;
    for (const auto& tell : RewardTip->whenAllShown) tell();
}

bool MissionRewardTipModule::show(const Reward& reward) {
    const auto reveal = RewardTip->reveals.find(reward.reward_type);
    const Ref<Node> revealed = reveal != RewardTip->reveals.end() ? reveal->second(reward) : nullptr;
    const Ref<Node> screen = revealed ? revealed : clerkWith(reward);
    Node* scene = Loop::current()->scene();
    if (!screen || !scene) return false;
    screen->whenLeft([] {
        if (MissionRewardTip) MissionRewardTip->checkArray();
    });
    scene->addChild(screen, revealed ? 0 : z);
    if (!revealed) QVutil->windowShowEff(*screen);
    return true;
}

// The clerk stays until his line has been spoken.
Ref<Node> MissionRewardTipModule::clerkWith(const Reward& reward) {
    const LayoutMap map = QVutil->createCellNode("JapanUI/Node_item_get_JP_0");
    if (!fillRewardStrip(map, reward)) return nullptr;
    map.image("Image_prize").load(RewardTip->getRewardConfigData(reward.reward_type, reward.item_id, true).iconImg);
    Node& strip = map["FileNode_strip"];
    strip.setPosition(-map["Image_baseMap_01"].position().x, strip.position().y);
    const int clerk = randomBetween(1, clerks);
    for (int i = 1; i <= clerks; ++i) map[formatText("mission_clear0%d_%d", i, i)].setVisible(i == clerk);
    QvSound->PlayMissionVoice(clerk);

    Node& popup = *map.root;
    const Size screen = Loop::current()->screenSize();
    popup.setPosition(screen.width / 2, screen.height / 2);
    popup.after(std::max(QvSoundModule::MissionVoiceSecond(clerk).value_or(0), stay_t),
                [&popup] { QVutil->windowEffCloseToRemove(popup, &popup); });
    return map.root;
}
