#include "app/Mission/MissionRewardTipJP.h"

#include <algorithm>

#include "app/ScreenLayer.h"
#include "app/events/MissionEvents.h"
#include "app/public/QvSound.h"
#include "app/public/items/RewardStrip.h"
#include "app/public/items/RewardTip.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr int clerks = 5;
constexpr double stay_t = 2;  // at least

// One of the clerks hands the reward over. He stays until his line has been spoken. A tap sends him away, and all who
// wait behind him.
class Clerk : public ScreenLayer {
public:
    static constexpr std::int64_t z = 200;

    explicit Clerk(const Reward& reward) {
        loadCentered("JapanUI/Node_item_get_JP_0");
        fillRewardStrip(uimap, reward);
        uimap.image("Image_prize")
            .load(RewardTip->getRewardConfigData(reward.reward_type, reward.item_id, true).iconImg);
        Node& strip = uimap["FileNode_strip"];
        strip.setPosition(-uimap["Image_baseMap_01"].position().x, strip.position().y);
        const int clerk = randomBetween(1, clerks);
        for (int i = 1; i <= clerks; ++i) uimap[formatText("mission_clear0%d_%d", i, i)].setVisible(i == clerk);
        QvSound->PlayMissionVoice(clerk);

        closesOn(backKey);
        onTap(*this, [this] {
            MissionRewardTip->clerksAreSentAway = true;
            dismiss();
        });
        after(std::max(QvSoundModule::MissionVoiceSecond(clerk).value_or(0), stay_t), [this] { dismiss(); });
        showEffect();
    }
};

Ref<Node> clerkFor(const Reward& reward) {
    if (!RewardTip->getRewardConfigData(reward.reward_type, reward.item_id, true).name.empty())
        return make<Clerk>(reward);
    log("a mission's reward can't be shown: kind {}, id {}", reward.reward_type, reward.item_id);
    return nullptr;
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
    is_show = clerksAreSentAway = false;
    for (const auto& tell : RewardTip->whenAllShown) tell();
}

bool MissionRewardTipModule::show(const Reward& reward) {
    Node* scene = Loop::current()->scene();
    if (!scene) return false;
    const auto reveal = RewardTip->reveals.find(reward.reward_type);
    const Ref<Node> revealed = reveal != RewardTip->reveals.end() ? reveal->second(reward) : nullptr;
    const Ref<Node> screen = revealed || clerksAreSentAway ? revealed : clerkFor(reward);
    if (!screen) return false;
    screen->whenLeft([] { MissionRewardTip->checkArray(); });
    scene->addChild(screen, revealed ? 0 : Clerk::z);
    return true;
}
