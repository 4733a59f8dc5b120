#include "app/KearaUI/PayPropItemLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPay.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/events/ShopEvents.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ShopTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Shops.h"

using namespace engine;

PayPropItemLayer::PayPropItemLayer(const PayRow& product, std::function<void()> buy)
    : product(product), isCard(product.special_month > 0 || product.special_item > 0) {
    loadCentered(isCard ? "PresentUI/Node_goodspurchase02" : "KearaUI/Node_goodspurchase01_KE");
    closesOn(tapOutside, atOnce);
    uimap.image("Image_icon").load(IconPath->payIcon(product.icon_id));
    uimap.text("Text_tittle_M").setText(product.name);
    fitText(uimap.text("Text_tittle_M"));
    uimap.text("Text_num").setText(std::to_string(product.money));
    uimap["Image_paytype"].setVisible(true);
    if (Node* currency = uimap["Button_buy"].child("Image_icon")) currency->setVisible(false);
    centrePrice(uimap["Button_buy"], uimap["Image_paytype"]);
    onTapOnce(uimap["Button_buy"], [&product, buy = std::move(buy)] {
        if (!DyPay->isBuyMonthCard(product.config_id)) buy();
    });
    on(QvEvent::updatePayTimes, [this] { showLimit(); });
    showContents();
    showLimit();
}

void PayPropItemLayer::showContents() {
    auto goods = rewardsOf(ConfigData->st_reward.find(product.reward_id));
    if (product.special_month > 0) goods.insert(goods.begin(), {RW_PROP, PROP_PINK_DIAMOND_ID, product.special_month});
    showGoodsList(uimap["ScrollView_1"], goods);
    if (!isCard) return showPackHero(uimap, uimap["Image_icon"], goods);
    showGoodsList(uimap["ScrollView_2"], {{RW_PROP, PROP_PINK_DIAMOND_ID, product.base_diamond}});
    if (!goods.empty()) showCardTotal(uimap, goods.front(), shops::monthCardDays);
}

void PayPropItemLayer::showLimit() {
    const bool runs = DyPay->isBuyMonthCard(product.config_id);
    uimap.text("Text_limit")
        .setText(isCard ? Language->persentui.persent_limitation_shop[shops::byCard](runs ? 0 : 1)
                        : Language->payuikorea.buy_times(DyPay->getTimes(product.config_id)));
    uimap.widget("Button_buy").setBright(!runs);
}
