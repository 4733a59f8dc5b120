#include "app/Mission/MissionRewardTipJP.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/events/MissionEvents.h"
#include "app/public/FlyThrough.h"
#include "app/public/QvSound.h"
#include "app/public/items/RewardStrip.h"
#include "app/public/items/RewardTip.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/scene/Action.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr int clerks = 5;
constexpr double stay_t = 2;  // seconds, at least
constexpr double popTime = 0.3;
constexpr double roomForStrip = 420;
constexpr std::int64_t z = 200;

// A clerk who hands the reward over, in the middle of whatever screen is open. He stays until his line has been spoken.
// Touches pass through him.
Ref<Node> clerkFor(const Reward& reward) {
    const LayoutMap map = QVutil->createCellNode("JapanUI/Node_item_get_JP_0");
    if (!fillRewardStrip(map, reward)) {
        log("a mission's reward can't be shown: kind {}, id {}", reward.reward_type, reward.item_id);
        return nullptr;
    }
    Node& strip = map["FileNode_strip"];
    strip.setScale(std::min(strip.scale().x, roomForStrip / map["Image_baseMap_01"].size().width));
    const int clerk = randomBetween(1, clerks);
    for (int i = 1; i <= clerks; ++i) map[formatText("mission_clear0%d_%d", i, i)].setVisible(i == clerk);
    QvSound->PlayMissionVoice(clerk);

    Node& popup = *map.root;
    popup.setPosition(Loop::current()->screenSize().width / 2, takePlace(popup, map["Image_board"].size().height));
    popup.setScale(0);
    const double stay = std::max(QvSoundModule::MissionVoiceSecond(clerk).value_or(0), stay_t);
    popup.run(sequence(eased(backOut, scaleTo(popTime, 1)), delay(stay - popTime), eased(backIn, scaleTo(popTime, 0)),
                       remove()));
    return map.root;
}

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
    }
    is_show = false;
    for (const auto& tell : RewardTip->whenAllShown) tell();
}

bool MissionRewardTipModule::show(const Reward& reward) {
    Node* scene = Loop::current()->scene();
    if (!scene) return false;
    const auto reveal = RewardTip->reveals.find(reward.reward_type);
    const Ref<Node> revealed = reveal != RewardTip->reveals.end() ? reveal->second(reward) : nullptr;
    const Ref<Node> screen = revealed ? revealed : clerkFor(reward);
    if (!screen) return false;
    screen->whenLeft([] { MissionRewardTip->checkArray(); });
    scene->addChild(screen, revealed ? 0 : z);
    return true;
}
