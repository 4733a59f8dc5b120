#include "app/Spare/FirstPayUIlayer.h"

#include "app/DataCenter/DyPay.h"
#include "app/IconPath.h"
#include "app/Ways.h"
#include "app/events/ShopEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/texts/RestaurantTexts.h"
#include "rules/Ids.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr Size figureArea{100, 300};

void showFigure(Node& slot, const Reward& pet) {
    const auto figure = IconPath->loadPetModle(pet.item_id);
    IconPath->checkAction(*figure, "stand01", "PET_" + std::to_string(pet.item_id));
    slot.addChild(figure);
    const auto area = make<Widget>();
    area->setSize({figureArea.width / slot.scale().x, figureArea.height / slot.scale().y});
    area->setAnchor({0.5, 0});
    TipNodeHelper->registItemTip(*area, {.tipType = pet.reward_type, .item_id = pet.item_id});
    slot.addChild(area);
}

void claim() {
    if (DyPay->is_first_pay_reward) return MoveMessage->show(Language->vipui.vip_has_got_first_reward);
    NetEngine->sendMessage(wire::CFetchFirstPayReward());
}

}  // namespace

FirstPayUIlayer::FirstPayUIlayer() {
    loadCentered("PayUIall/PayUIView_firstPay");
    closesOn("Button_X");
    onTap(uimap["Button_getReward"], claim);
    onTap(uimap["Button_payGet"], Ways::diamondShop);
    on(QvEvent::VIPLevel, [this] { showButtons(); });
    on(QvEvent::updatePersentFirstPay, [this](bool claimed) {
        showButtons();
        if (!claimed) return;
        RewardTip->addToShow(DyPay->firstPayRewards());
        dismiss();
    });
    showRewards();
    showButtons();
    showEffect();
    QvSound->playStorySound("5003_1");
}

void FirstPayUIlayer::dismiss() {
    if (!DyPay->is_first_pay_reward) QvSound->playStorySound("5003_2");
    ScreenLayer::dismiss();
}

void FirstPayUIlayer::showRewards() {
    int pets = 0, items = 0;
    for (const Reward& reward : DyPay->firstPayRewards()) {
        const bool pet = reward.reward_type == RW_HERO;
        Node* slot = uimap.find(pet ? "Node_armature_0" + std::to_string(++pets)
                                    : "ProjectNode_item_0" + std::to_string(++items));
        if (!slot) continue;
        slot->setVisible(true);
        pet ? showFigure(*slot, reward) : showReward(*slot, reward);
    }
}

void FirstPayUIlayer::showButtons() {
    uimap["Node_getReward"].setVisible(DyPay->isFirstPayRewardWaiting());
    uimap["Node_payGet"].setVisible(!DyPay->is_first_pay && !DyPay->is_first_pay_reward);
}
