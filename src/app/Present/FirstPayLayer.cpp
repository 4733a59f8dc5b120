#include "app/Present/FirstPayLayer.h"

#include "app/DataCenter/DyPay.h"
#include "app/QVutil.h"
#include "app/QvWidget/Slots.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/ShopEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/QvSound.h"
#include "app/public/boards/Showcase.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ShopTexts.h"
#include "shop.pb.h"

namespace {
constexpr int mascot = 6012;
}

FirstPayLayer::FirstPayLayer() : uimap(QVutil->createSceneNode("PresentUI/Node_firstpay")) {
    addChild(uimap.root);
    fillSlots(uimap, "FileNode_item", DyPay->firstPayRewards(),
              [](const LayoutMap& cell, const Reward& reward) { showGoodsCell(*cell.root, reward); });
    showcase::placePoster(uimap);
    showcase::showHost(uimap, mascot);
    showcase::say(uimap, Language->persentui.first_pay_promise);
    QvSound->PlayJapanPetSound(mascot, PetVoice::libao);
    onTap(uimap["Button_goto"], Ways::diamondShop);
    onTap(uimap["Button_pay"], [] {
        if (DyPay->isFirstPayRewardWaiting()) NetEngine->sendMessage(wire::CFetchFirstPayReward());
    });
    listenTo(*this, QvEvent::updatePersentFirstPay, [this](bool claimed) {
        updatePayBtnState();
        if (claimed) RewardTip->addToShow(DyPay->firstPayRewards(), this);
    });
    updatePayBtnState();
}

void FirstPayLayer::updatePayBtnState() {
    uimap["Button_goto"].setVisible(!DyPay->is_first_pay);
    uimap["Button_pay"].setVisible(DyPay->isFirstPayRewardWaiting());
    uimap["Image_done"].setVisible(DyPay->is_first_pay && DyPay->is_first_pay_reward);
}
