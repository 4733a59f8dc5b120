#include "app/Present/PersentBuyLayer.h"

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyPersent.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/PayUI/PayUIlayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/items/RewardTip.h"
#include "app/public/money/Price.h"
#include "app/public/text/TextFit.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;

namespace {
constexpr double restAfterPurchase = 3, widestLimit = 186;
constexpr std::string_view glowName = "Node_cardGlow";
}  // namespace

std::string limitText(const MallRow& pack) {
    return Language->persentui.persent_limitation_shop[pack.times_type](DyPersent->purchasesLeft(pack));
}

void showCardGlow(Node& frame, const MallRow& pack, double raised) {
    if (Node* former = frame.child(glowName)) former->removeFromParent();
    if (!shops::isCard(pack)) return;
    const char* effect = pack.gift_id == shops::weekCard ? "TX_weeklygoods" : "TX_monthlygoods";
    const auto glow = IconPath->otherArmatureModle(effect);
    if (!glow) return;
    glow->setName(std::string(glowName));
    glow->setPosition(frame.size().width / 2, frame.size().height / 2 + raised);
    glow->play(effect);
    frame.addChild(glow);
}

PersentBuyLayer::PersentBuyLayer(const MallRow& pack) : pack(pack) {
    const bool card = shops::isCard(pack);
    loadCentered(card ? "PresentUI/Node_goodspurchase02" : "PresentUI/Node_goodspurchase01");
    closesOn(tapOutside, backKey, atOnce);
    showCardGlow(uimap["Image_goodsIcon"], pack);
    uimap.image("Image_icon").load(IconPath->presentIcon(pack.gift_icon_id));
    uimap.text("Text_tittle_M").setText(pack.gift_name);
    fitText(uimap.text("Text_tittle_M"));
    showGoodsList(uimap[card ? "ScrollView_2" : "ScrollView_1"], shops::contents(pack));
    showPackHero(uimap, uimap["Image_icon"], shops::contents(pack));
    if (card) {
        showGoodsList(uimap["ScrollView_1"], {shops::dailyItem(pack)});
        showCardTotal(uimap, shops::dailyItem(pack),
                      pack.gift_id == shops::weekCard ? shops::weekCardDays : shops::monthCardDays);
    }

    uimap.text("Text_num").setText(std::to_string(pack.price));
    Image& currency = QVutil->createMap(uimap["Button_buy"]).image("Image_icon");
    currency.load(IconPath->getPropIcon(shops::currencyOf(pack)));
    centrePrice(uimap["Button_buy"], currency);
    onTapOnce(uimap["Button_buy"], [this] { buy(); });
    onSuccess<wire::SBuyMall>(*this, [this] { bought(); });
    on(QvEvent::UpdateDayData, [this](int) { initUI(); });
    initUI();
}

void PersentBuyLayer::initUI() {
    uimap.text("Text_limit").setText(limitText(pack));
    fitWidth(uimap.text("Text_limit"), widestLimit);
    uimap["Button_buy"].setVisible(DyPersent->canBuy(pack));
}

bool PersentBuyLayer::isCanBuyPresent() const {
    const Price price{shops::currencyOf(pack), pack.price};
    if (price.isAffordable()) return true;
    if (price.prop_id == PROP_PINK_DIAMOND_ID)
        PayUIlayer::showAlertCheck();
    else
        MoveMessage->show(Language->not_enough_prop(RewardTip->getRewardConfigData(RW_PROP, price.prop_id).name));
    return false;
}

void PersentBuyLayer::buy() {
    if (justBought) return MoveMessage->show(Language->furnitureui.max_buy_times);
    if (!isCanBuyPresent()) return;
    wire::CBuyMall request;
    request.set_shop_id(pack.shop_id);
    request.set_gift_id(pack.gift_id);
    if (DyHeadIcon->isTourists(SDKCenter->login) != UN_BIND_TYPE) return NetEngine->sendMessage(request);
    // Only Korea has accounts to bind, and so guests to warn.
    const bool guest = edition().bindsAccounts;
    ask(guest ? Language->payui.tourist_pay_title : Language->persentui.buy_question,
        [request] { NetEngine->sendMessage(request); });
}

void PersentBuyLayer::bought() {
    const auto* asked = NetEngine->answeredRequest<wire::CBuyMall>();
    if (!asked || DyPersent->getMallData(asked->shop_id(), asked->gift_id()) != &pack) return;
    initUI();
    RewardTip->addToShow(shops::contents(pack), this);
    justBought = true;
    after(restAfterPurchase, [this] { justBought = false; });
}
