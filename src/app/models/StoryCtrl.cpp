#include "app/models/MessageHandlers.h"
#include "app/public/items/RewardTip.h"
#include "app/public/story/StoryNode.h"
#include "mission.pb.h"

namespace {

struct StoryCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<StoryCtrl>);

}  // namespace

void StoryCtrl::init() {
    on<wire::SNextStory>([](const wire::SNextStory& msg) {
        StoryNode->last_npc_id = msg.npc_id();
        StoryNode->showStory(msg.story_id(), {}, StoryNodeModule::usualZ, true);
        RewardTip->addToShow(rewardsOf(msg.rewards()));
    });
    on<wire::SCurTalkNpc>([](const wire::SCurTalkNpc& msg) {
        if (msg.has_npc_id()) StoryNode->last_npc_id = msg.npc_id();
    });
}
