#include "app/HeadInformation/CodeRewardLayer.h"

#include <algorithm>

#include "app/public/Replies.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/NameField.h"
#include "app/texts/ActivityTexts.h"
#include "engine/ui/TextField.h"
#include "error_message.pb.h"
#include "shop.pb.h"

using namespace engine;

CodeRewardLayer::CodeRewardLayer() {
    loadCentered("ResInformationUI/Node_redeem");
    uimap["Image_zhezhao"].setVisible(false);  // the layer darkens the whole screen
    closesOn(tapOutside, atOnce);
    onTap(uimap["Button_exchange"], [this] { redeem(); });
    auto& field = uimap.get<TextField>("TextField_key");
    focusOnDesktop(field);
    field.onEnterKey([this] { redeem(); });

    onReply<wire::SPackCodeReward>(*this, [this](const wire::SPackCodeReward& msg) {
        if (msg.ret() != wire::SUCCESS) return MoveMessage->show(Language->activityui.gift_code_err);
        RewardTip->addToShow(rewardsOf(msg.rewards()), this);
    });
}

void CodeRewardLayer::redeem() {
    std::string code = uimap.get<TextField>("TextField_key").text();
    if (code.empty()) return;
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    wire::CPackCodeReward request;
    request.set_pack_code(code);
    NetEngine->sendMessage(request);
}
