#include "app/PayUI/PayScreen.h"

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
#include "app/public/Mascot.h"
#include "app/public/Questions.h"
#include "app/public/TextFit.h"
#include "app/public/TopCurrencyNode.h"
#include "app/texts/ShopTexts.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr Size cellSize{316, 221};
constexpr int cellsInARow = 3;
constexpr double gap = 8, margin = 5;
constexpr int cameFromActivities = 117;

std::string getPayBg(int money) {
    return formatText("UI/payUI/CZ_dicuang%02d.png", money >= 300 ? 3 : money >= 90 ? 2 : 1);
}

bool hasFirstBonus(const PayRow& product) {
    return QV_COUNTRY != Country::Japan && !shops::isPack(product) && DyPay->getTimes(product.config_id) == 0;
}

}  // namespace

PayScreen::PayScreen(std::string_view layout, int mascot) {
    setName(std::string(nodeName));
    load(layout);
    closesOn("Button_guanbi", backKey);
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    showMascot(uimap["Image_lihui"], mascot, 0);
    // A purchase may have been credited while the connection was gone.
    on(QvEvent::ReconnectSuccess, [] { NetEngine->sendMessage(wire::CPayData()); });
    if (Define->Activity_ToPay) SDKCenter->setEventInfo({}, cameFromActivities);
    showEffect();
}

void PayScreen::showProducts(Node& view, const std::vector<const PayRow*>& products, double scale) {
    listenTo(view, QvEvent::updatePaySuccess, [&view](int) { CellList::of(view).refresh(); });
    fillGrid(view, "PayUI/Node_payItem", products,
             [this](const LayoutMap& cell, const PayRow* product) { updateItem(cell, *product); },
             {.cell = {cellSize.width * scale, cellSize.height * scale},
              .gap = gap,
              .margin = margin,
              .across = cellsInARow,
              .scale = scale});
}

void PayScreen::updateItem(const LayoutMap& cell, const PayRow& product) {
    const bool pack = shops::isPack(product);
    const int price = Purchase::priceOf(product);
    cell.image("Image_di").load(getPayBg(price));
    cell.image("Image_payitem").load(IconPath->payIcon(product.icon_id));
    cell["Image_double"].setVisible(hasFirstBonus(product));
    cell["Image_prop"].setVisible(!pack);
    cell["Text_propnum"].setVisible(!pack);
    cell["Text_name_KE"].setVisible(pack);
    cell.text("Text_propnum").setText("X" + QVutil->getNumString(product.base_diamond));
    cell.text("Text_name_KE").setText(product.name);
    fitText(cell.text("Text_name_KE"));
    cell.text("Text_paynum_M").setText(QVutil->getNumString(price));
    onTap(cell["Image_di"], [this, &product] { choose(product); });
}

void PayScreen::mentionBonus(const PayRow& product, std::function<void()> goOn) {
    hasFirstBonus(product) ? ask(*this, Language->payui.frist_pay_hint, std::move(goOn)) : goOn();
}
