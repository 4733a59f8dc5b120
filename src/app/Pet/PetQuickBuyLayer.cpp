#include "app/Pet/PetQuickBuyLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/Replies.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/AdvertTexts.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr double tick = 0.01, holdAfter = 0.1;

}  // namespace

PetQuickBuyLayer::PetQuickBuyLayer(const ShopRow& goods, const ShopGoods& slot)
    : quickbuyData(goods), index(slot.index), allowance(std::max(goods.times - slot.buy_num, 0)) {
    loadCentered("PetUI/Node_quickbuy");
    closesOn("Button_cancel");
    onTapOnce(uimap["Button_sure"], [this] { buy(); });
    bindCounter("Button_minus", &PetQuickBuyLayer::fewer);
    bindCounter("Button_plus", &PetQuickBuyLayer::more);
    onSuccess<wire::SShopping>(*this, [this](const wire::SShopping& reply) {
        const auto isOurs = [this](const auto& line) { return line.shop_id() == Toy_Type && line.index() == index; };
        if (std::ranges::none_of(reply.buy_items(), isOurs)) return;
        MoveMessage->show(Language->adui.ad_buy_success);
        close();
    });
    initQuickBuyUI();
    showEffect();
}

void PetQuickBuyLayer::initQuickBuyUI() {
    const PropRow& item = ConfigData->st_prop.at(quickbuyData.item_id);
    uimap.image("Image_iconbg").load(IconPath->getPropQuality(item.quality));
    for (const char* icon : {"Image_icon", "Image_goods"}) uimap.image(icon).load(IconPath->getPropIcon(item.pic_id));
    uimap.text("Text_icon_name").setText(item.name);
    uimap.text("Text_limit").setText(Language->petui.buy_limit(allowance));
    for (const char* currency : {"Image_pricestyle", "Image_pricestyle_single"})
        uimap.image(currency).load(IconPath->getPropIcon(quickbuyData.price_type));
    uimap.text("Text_pricenum_single").setText(QVutil->getNumString(quickbuyData.price));
    if (!edition().captionsPrices) {
        for (const char* label : {"Text_price_M", "Text_price_single"}) uimap[label].setVisible(false);
        uimap["Node_single"].setPosition(uimap["Text_price_single"].position());
    }
    updateBuyNums(0);
}

void PetQuickBuyLayer::bindCounter(std::string_view button, void (PetQuickBuyLayer::*change)(int step)) {
    QVutil->onTouchLongPressAdd(uimap.widget(button),
                                {.longPressCallback = [this, change](int step) { (this->*change)(step); },
                                 .callback = [this, change] { (this->*change)(1); },
                                 .eventback = [this](const TouchEvent&, bool) { toldOfShortage = false; },
                                 .interval = tick,
                                 .threshold = holdAfter,
                                 .accelerates = true});
}

// fewer() and more() change the number by `step` while that fits, and then by one.
void PetQuickBuyLayer::fewer(int step) { updateBuyNums(step <= buyNums ? buyNums - step : std::max(buyNums - 1, 0)); }

void PetQuickBuyLayer::more(int step) {
    const auto affordable = [this](int count) {
        return ShopData->isCanBuyShop(Toy_Type, quickbuyData.goods_id, count);
    };
    for (const int count : {buyNums + step, buyNums + 1})
        if (affordable(count) && count <= allowance) return updateBuyNums(count);
    if (!affordable(buyNums + 1) && !std::exchange(toldOfShortage, true)) MoveMessage->show(Language->not_enough_money);
}

void PetQuickBuyLayer::updateBuyNums(int count) {
    buyNums = count;
    uimap.widget("Button_sure").setBright(count > 0);
    uimap.text("Text_propnum").setText(std::to_string(count));
    uimap.text("Text_pricenum_M").setText(QVutil->getNumString(std::int64_t{count} * quickbuyData.price));
}

void PetQuickBuyLayer::buy() const {
    if (buyNums == 0) return;
    requests::buy(Toy_Type, index, buyNums);
}
