#include "app/PayUI/PayUIlayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/DyPay.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/PayUI/ImageAlert.h"
#include "app/PayUI/PayMarketJPLayer.h"
#include "app/PayUI/Purchase.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

const Offer offer(Ways::diamondShop, PayUIlayer::checkToShow);

constexpr int payPage = 34;
constexpr Vec2 noticesFromBoard{0, 236};

void goIfAgreed(bool yes) {
    if (yes) Ways::diamondShop();
}

}  // namespace

void PayUIlayer::checkToShow() {
    if (!open_pay) return MoveMessage->show(Language->pay_not_oepn);
    const Node* scene = Loop::current()->scene();
    if (Node* earlier = scene ? scene->child(nodeName) : nullptr) {
        if (earlier == scene->children().back().get()) return;
        earlier->removeFromParent();  // it lies beneath other screens
    }
    edition().sellsPacks ? Ways::koreaShop() : opens<PayUIlayer>();
}

void PayUIlayer::showAlertCheck() { Alert->show(Language->payui.is_goto_pay, AlertModule::TYPE_YES_NO, goIfAgreed); }

void PayUIlayer::showCheck() { ImageAlert::show(ImageAlert::Type_Diamond, goIfAgreed); }

PayUIlayer::PayUIlayer() : PayScreen("PayUI/Scene_pay", edition().hosts.diamonds) {
    std::vector<const PayRow*> products;
    for (int id = 1; const PayRow* product = ConfigData->st_pay.find(id); ++id) products.push_back(product);
    showProducts(uimap["ScrollView_1"], products);
    if (edition().citesPurchaseLaw) addNotices();

    constexpr double longTitle = 36;  // how much further this bar's title reaches than other titles
    addHelpButton(uimap["Node_top"], PAY_HELP, DyHelperModule::TOP_NODE_POS + Vec2{longTitle, 0});
    SDKCenter->reportPage(payPage);
}

void PayUIlayer::addNotices() {
    uimap["Image_awning"].setVisible(false);  // the notices take its place
    const Vec2 place = uimap["Node_middle"].position() + uimap["Node_bottom"].toParent().apply(noticesFromBoard);
    const auto notices = make<PayMarketJPLayer>();
    notices->setButtuonText1Position(place.x, place.y);
    notices->setButtuonText2Position(place.x, place.y);
    uimap.root->addChild(notices);
}

void PayUIlayer::choose(const PayRow& product) {
    if (DyPay->isBuyMonthCard(product.config_id)) return;
    if (Purchase::isUnderWay()) {
        if (!Purchase::isTest()) MoveMessage->show(Language->payui.not_decided_yet);
        return;
    }
    mentionTerms(product, [&product] { Purchase::start(product); });
}
