#include "app/KearaUI/PayUIKoreaLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/Edition.h"
#include "app/KearaUI/ContentShowLayer.h"
#include "app/KearaUI/PayPropItemLayer.h"
#include "app/PayUI/Purchase.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ShopEvents.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/ShopTexts.h"
#include "rules/formulas/Shops.h"

using namespace engine;

namespace {

const Offer offer(Ways::koreaShop, opens<PayUIKoreaLayer>);

enum Tab { DIAMOND = 1, PORP = 2 };
constexpr double restAfterPurchase = 3;

}  // namespace

PayUIKoreaLayer::PayUIKoreaLayer() : PayScreen("KearaUI/Scene_pay_KE", edition().hosts.diamonds) {
    std::vector<const PayRow*> diamonds, packs;
    for (const PayRow& product : ConfigData->st_pay) (shops::isPack(product) ? packs : diamonds).push_back(&product);
    showProducts(uimap["ScrollView_1"], diamonds);
    showProducts(uimap["ScrollView_2"], packs);
    addTabs();

    const Node& notice = uimap["Text_ketxt1"];
    uimap["Text_ketxt3"].setPosition(notice.position() + Vec2{notice.size().width, 0});
    onTap(uimap["Button_kelawtxt"], [this] { addChild(make<ContentShowLayer>()); });

    on(QvEvent::updatePaySuccess, [this](int) { after(restAfterPurchase, [this] { awaitsGoods = false; }); });
    on(QvEvent::storeAnswered, [this](StoreAnswer answer) { awaitsGoods &= answer != StoreAnswer::notPaid; });
}

void PayUIKoreaLayer::addTabs() {
    const auto tabs = makeTabGroup(uimap, {"diamondshop", "propshop"}, {"Image_word1", "Image_word2"});
    tabs->addSubChangeCallback([this](int tab) {
        uimap["ScrollView_1"].setVisible(tab == DIAMOND);
        uimap["ScrollView_2"].setVisible(tab == PORP);
    });
    tabs->setSelect(DIAMOND);
}

bool PayUIKoreaLayer::isFree() const { return !awaitsGoods && !Purchase::isUnderWay(); }

void PayUIKoreaLayer::choose(const PayRow& product) {
    if (!shops::isPack(product)) return onPayEvent(product);
    if (isFree()) addChild(make<PayPropItemLayer>(product, [this, &product] { onPayEvent(product); }));
}

void PayUIKoreaLayer::onPayEvent(const PayRow& product) {
    if (!isFree()) return;
    mentionTerms(product, [this, &product] {
        if (Purchase::isTest() || DyHeadIcon->isTourists(SDKCenter->login) != UN_BIND_TYPE) return pay(product);
        ask(*this, Language->payui.tourist_pay_title, [this, &product] { pay(product); });
    });
}

void PayUIKoreaLayer::pay(const PayRow& product) {
    awaitsGoods = !Purchase::isTest();
    Purchase::start(product);
}
