#include "app/PayUI/PayScreen.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/PayUI/Purchase.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/ShopEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/boards/Showcase.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr Size cellSize{268, 216};
constexpr int cellsInARow = 4;
constexpr double gap = 6, margin = 5, boardWidth = 1120, widestAmount = 116, goodsHeight = 104;
constexpr int cameFromActivities = 117;

// Returns the background of a product's card. The more diamonds, the richer the background. Packs take turns with the
// plainer ones.
std::string getPayBg(const PayRow& product) {
    constexpr int richest = 6;
    const int look =
        shops::isPack(product) ? product.icon_id % (richest - 1) + 1 : std::clamp(product.icon_id, 1, richest);
    return formatText("UI/payUI/CZ_dicuang%02d.png", look);
}

// Whether no other product gives as many diamonds for its price.
bool isBestValue(const PayRow& product) {
    const auto yield = [](const PayRow& row) {
        return 1.0 * (row.base_diamond + row.add_diamond) / Purchase::priceOf(row);
    };
    return !shops::isPack(product) && std::ranges::all_of(ConfigData->st_pay, [&](const PayRow& other) {
        return &other == &product || shops::isPack(other) || yield(other) < yield(product);
    });
}

// Whether buying the product now brings the bonus for its first purchase. If an earlier order is still on its way, that
// order gets the bonus instead.
bool isDoubled(const PayRow& product) {
    return shops::firstBonus(product, DyPay->getTimes(product.config_id)) > 0 && !DyPay->isExpected(product.config_id);
}
// Whether the product's card shows the bonus for a first purchase. Never in Japan, where the bonus comes by mail.
bool hasFirstBonus(const PayRow& product) { return !edition().firstPurchaseByMail && isDoubled(product); }

void greet(const LayoutMap& page) {
    const bool doubles = std::ranges::any_of(ConfigData->st_pay, isDoubled);
    const auto& texts = Language->payui;
    const auto& doubled = edition().firstPurchaseByMail ? texts.test_doubles_by_mail : texts.test_doubles_first;
    showcase::say(page, doubles ? doubled : texts.test_is_free);
}

}  // namespace

PayScreen::PayScreen(std::string_view layout, int mascot) {
    setName(std::string(nodeName));
    load(layout);
    closesOn("Button_guanbi", backKey);
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    const LayoutMap page = QVutil->createMap(uimap["Node_bottom"]);
    showcase::placeWideBoard(page, boardWidth,
                             page.find("CheckBox_propshop") ? showcase::Top::tabs : showcase::Top::plain);
    showcase::showHost(page, mascot);
    if (Purchase::isTest()) {
        greet(page);
        on(QvEvent::updatePaySuccess, [page](int) { greet(page); });
    }
    Purchase::stopWaiting();
    // A purchase may have been credited while the connection was gone.
    on(QvEvent::ReconnectSuccess, [] { NetEngine->sendMessage(wire::CPayData()); });
    if (Define->Activity_ToPay) SDKCenter->setEventInfo({}, cameFromActivities);
    showEffect();
}

void PayScreen::showProducts(Node& view, const std::vector<const PayRow*>& products) {
    listenTo(view, QvEvent::updatePaySuccess, [&view](int) { CellList::of(view).refresh(); });
    fillGrid(view, "PayUI/Node_payItem", products,
             [this](const LayoutMap& cell, const PayRow* product) { updateItem(cell, *product); },
             {.cell = cellSize, .gap = gap, .margin = margin, .across = cellsInARow});
}

void PayScreen::updateItem(const LayoutMap& cell, const PayRow& product) {
    const bool pack = shops::isPack(product);
    const int price = Purchase::priceOf(product);
    cell.image("Image_di").load(getPayBg(product));
    cell["Image_best"].setVisible(isBestValue(product));
    Image& goods = cell.image("Image_payitem");
    goods.load(IconPath->payIcon(product.icon_id));
    goods.setScale(goodsHeight / std::max(goods.size().height, goodsHeight));
    cell["Image_double"].setVisible(hasFirstBonus(product));
    cell["Image_prop"].setVisible(!pack);
    cell["Text_propnum"].setVisible(!pack);
    cell["Text_name_KE"].setVisible(pack);
    cell.text("Text_propnum").setText("X" + std::to_string(product.base_diamond));
    cell.text("Text_name_KE").setText(product.name);
    fitWidth(cell.text("Text_propnum"), widestAmount);
    fitText(cell.text("Text_name_KE"));
    Label& sum = cell.text("Text_paynum_M");  // the currency's sign stands right before it
    sum.setText(edition().commasInMoney ? QVutil->getNumString(price) : std::to_string(price));
    Node& sign = cell["Image_paytype"];
    sum.setPosition(sign.size().width / 2, sum.position().y);
    sign.setPosition(-sum.size().width / 2, sign.position().y);
    onTapOnce(cell["Image_di"], [this, &product] { choose(product); });
}

void PayScreen::mentionTerms(const PayRow& product, std::function<void()> goOn) {
    if (DyPay->isExpected(product.config_id))
        ask(*this, Language->payui.still_on_its_way, std::move(goOn));
    else if (hasFirstBonus(product))
        ask(*this, Language->payui.frist_pay_hint, std::move(goOn));
    else
        goOn();
}
