#include "app/HeadInformation/CodeRewardLayer.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/public/MoveMessage.h"
#include "app/public/Replies.h"
#include "app/public/RewardTip.h"
#include "app/texts/ActivityTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextField.h"
#include "error_message.pb.h"
#include "shop.pb.h"

using namespace engine;

CodeRewardLayer::CodeRewardLayer() : CodeRewardUI(QVutil->createSceneNode("ResInformationUI/Node_redeem")) {
    const Size screen = Loop::current()->screenSize();
    CodeRewardUI.root->setPosition(screen.width / 2, screen.height / 2);
    addChild(CodeRewardUI.root);
    CodeRewardUI.widget("Image_bg").setTouchEnabled(true);
    Image& mask = CodeRewardUI.image("Image_zhezhao");
    mask.setOwnSize(false);
    mask.setSize({2 * screen.width, 2 * screen.height});
    mask.setTouchEnabled(true);
    mask.onTap([this] { removeFromParent(); });
    QVutil->onButtonTwoImagTouchNormal(CodeRewardUI.button("Button_exchange"), [this](const TouchEvent&) { redeem(); });

    onReply<wire::SPackCodeReward>(*this, [this](const wire::SPackCodeReward& msg) {
        if (msg.ret() != wire::SUCCESS) return MoveMessage->show(Language->activityui.gift_code_err);
        for (const auto& reward : msg.rewards())
            RewardTip->addToShow(reward.reward_type(), reward.item_id(), reward.number(), this);
    });
}

void CodeRewardLayer::redeem() {
    std::string code = CodeRewardUI.get<TextField>("TextField_key").text();
    if (code.empty()) return;
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    wire::CPackCodeReward request;
    request.set_pack_code(code);
    NetEngine->sendMessage(request);
}
