#include "app/Market/MarketLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/MenuData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/Slots.h"
#include "app/QvWidget/TabGroup.h"
#include "app/ScreenLayer.h"
#include "app/events/ActivityEvents.h"
#include "app/events/ShopEvents.h"
#include "app/models/ActivityFiles.h"
#include "app/net/NetEngine.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/QvSound.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/items/RewardTip.h"
#include "app/public/money/Price.h"
#include "app/texts/MarketTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;

namespace {

constexpr int shopOfTab[] = {Material_Type, Relish_Type};
constexpr double keeperScale = 0.72;
constexpr Vec2 keeperPlace{470, -350};
constexpr double strikeOverhang = 12;

const ShopRow& rowOf(int shop_id, const ShopGoods& goods) { return *ConfigData->st_shop.find(shop_id, goods.goods_id); }

double discountOf(const ShopRow& row) { return DyActivity->getDiscount(row.shop_id, row.goods_id); }

// The price after any discount: the one that is shown, checked and paid.
Price priceOf(const ShopRow& row) { return {row.price_type, shops::discounted(row.price, discountOf(row))}; }

std::string durationOf(const ShopRow& row) {
    const auto days = shops::usableDays(row);
    return days ? Language->marketui.lime_day(*days) : Language->informationui.useing_always;
}

void showPrices(const LayoutMap& cell, const ShopRow& row) {
    const Price price = priceOf(row);
    const bool reduced = price.amount != row.price;
    cell.image("Image_money").load(IconPath->getPropIcon(row.price_type));
    cell["Text_money_M"].setVisible(!reduced);
    for (const char* name : {"Text_currentcost_M", "Text_primecost", "Image_primecostline", "Image_sale"})
        cell[name].setVisible(reduced);
    showPrice(cell.text(reduced ? "Text_currentcost_M" : "Text_money_M"), price);
    // Without commas, as two prices stand side by side.
    if (reduced) cell.text("Text_currentcost_M").setText(std::to_string(price.amount));
    Label& full = cell.text("Text_primecost");
    full.setText(std::to_string(row.price));
    Node& line = cell["Image_primecostline"];
    line.setSize({full.size().width + strikeOverhang, line.size().height});
    if (reduced) cell.text("Text_sale").setText(discountText(shops::percentOff(discountOf(row)), true));
}

// Shows or hides the shine that marks goods which never expire.
void showShine(const LayoutMap& cell, bool shines) {
    Node& place = cell["Node_effect"];
    place.setVisible(shines);
    if (!shines || !place.children().empty()) return;
    if (const auto shine = IconPath->otherArmatureModle("TX_weeklygoods")) {
        place.addChild(shine);
        shine->play("TX_weeklygoods");
    }
}

// Tells the player that he is short of a currency. Unlike other shops, the market leads to the gift shop's tab whose
// packs cost the missing currency itself.
void tellOfShortage(int currency) {
    if (const auto tab = tabThatTakes(currency)) return FastSkipHelper->skipLB(shortageQuestion(currency), *tab);
    MoveMessage->show(Language->marketui.not_prop_title(RewardTip->getRewardConfigData(RW_PROP, currency).name));
}

const ShopGoods* goodsIn(int shop_id, int index) {
    const auto& offer = ShopData->offerOf(shop_id);
    const auto slot = offer.find(index);
    return slot == offer.end() ? nullptr : &slot->second;
}

}  // namespace

MarketLayer::MarketLayer(Size screen)
    : uimap(QVutil->createSceneNode("MarketUI/Node_marketShop")),
      refreshPrice(static_cast<int>(ConfigData->st_const_data.number("shop_update_price", 0))) {
    uimap.root->setPosition(screen.width / 2, screen.height / 2);
    addChild(uimap.root);
    addKeeper();
    showPrice(uimap.text("Text_cost_M"), {PROP_BLUE_DIAMOND_ID, refreshPrice});
    onTap(uimap["Button_refresh"], [this] { onRefreshClick(); });
    listenTo(*this, QvEvent::marketBuySuccess, [this] { marketBuySuccess(); });
    listenTo(*this, QvEvent::UpdateDayDataSetTime, [this](int shop_id) {
        if (shop_id == shopId) showShop();
    });
    listenTo(*this, QvEvent::ActivityListChange, [this] { showShop(); });  // a discount may have ended
    listenTo(*this, QvEvent::ActivityFileRead, [this] { showShop(); });
    makeTabs();
    ActivityFiles->loadFiles(MARK_DISCOUNT);  // in case a discount's file could not be fetched before
}

void MarketLayer::addKeeper() {
    const auto portrait = IconPath->loadPetBigModle(edition().hosts.market);
    portrait->setPosition(keeperPlace);
    portrait->setScale(keeperScale);
    uimap.root->addChild(portrait);
    portrait->set("normal", true);
    QvSound->PlayJapanPetSound(pets::petOfSkin(edition().hosts.market), PetVoice::market);
}

void MarketLayer::makeTabs() {
    const auto tabs = makeTabGroup(uimap, {"cailiao", "zuoliao"}, {"Image_{}2", "Image_{}1"});
    tabs->addSubChangeCallback([this](int tab) {
        shopId = shopOfTab[tab - 1];
        showShop();
    });
    tabs->setSelect(1);
}

// ---- the shelves ----

void MarketLayer::showShop() {
    fillSlots(uimap, "FileNode_", ShopData->offerOf(shopId),
              [this](const LayoutMap& cell, const auto& slot) { setMapNodeData(cell, slot.second); });
}

void MarketLayer::setMapNodeData(const LayoutMap& cell, const ShopGoods& goods) {
    const ShopRow& row = rowOf(shopId, goods);
    const RewardConfigData item = RewardTip->getRewardConfigData(row.item_type, row.item_id);
    const MaterialRow* material = ConfigData->st_menu_material.find(row.item_id);
    const int quality = material ? material->quality : 1;
    const bool soldOut = shops::remaining(row.times, goods.buy_num) == 0;
    cell.image("Image_icon").load(item.iconImg);
    cell.image("Image_quality").load(quality > 1 ? IconPath->marketPorpQuality(quality) : "");
    cell.text("Text_name_M").setText(item.name);
    cell.text("Text_limit_M").setText(durationOf(row));
    cell["Image_buy3"].setVisible(soldOut);
    showPrices(cell, row);
    showShine(cell, !soldOut && !shops::usableDays(row));
    for (const char* part : {"Image_di", "Image_icon"}) {  // the whole card can be tapped
        onTap(cell[part], [this, goods, soldOut] {
            if (!soldOut) onBuyClick(goods);
        });
    }
}

// ---- buying ----

void MarketLayer::onBuyClick(const ShopGoods& goods) {
    const ShopRow& row = rowOf(shopId, goods);
    if (MenuData->getMaterialUseLimitTime(row.item_id) == MenuDataModule::forEver)
        return MoveMessage->show(Language->marketui.exists_material);
    if (!priceOf(row).isAffordable()) return tellOfShortage(row.price_type);

    const std::string name = RewardTip->getRewardConfigData(row.item_type, row.item_id).name;
    const auto buy = [&row, goods, agreed = priceOf(row).amount](bool yes) {
        if (!yes) return;
        // The next morning's goods may have come, or a discount ended, while the question was open.
        const ShopGoods* now = goodsIn(row.shop_id, goods.index);
        if (!now || now->goods_id != goods.goods_id || priceOf(row).amount > agreed)
            return MoveMessage->show(Language->marketui.goods_changed);
        requests::buy(row.shop_id, goods.index, 1, requests::Agreed{row.goods_id, agreed});
    };
    Alert->show(Language->marketui.is_buy_goods(name, durationOf(row)), AlertModule::TYPE_YES_NO, buy);
}

void MarketLayer::marketBuySuccess() {
    showShop();
    const auto* request = NetEngine->answeredRequest<wire::CShopping>();
    if (!request) return;
    for (const auto& line : request->buy_items()) {
        const ShopGoods* goods = goodsIn(line.shop_id(), line.index());
        if (!goods || std::ranges::count(shopOfTab, line.shop_id()) == 0) continue;
        const ShopRow& row = rowOf(line.shop_id(), *goods);
        RewardTip->addToShow(row.item_type, row.item_id, row.item_number, this);
    }
}

void MarketLayer::onRefreshClick() {
    if (!checkPrice({PROP_BLUE_DIAMOND_ID, refreshPrice})) return;
    wire::CRefreshShop request;
    request.set_shop_id(shopId);
    for (const auto& [index, goods] : ShopData->offerOf(shopId)) request.add_goods_ids(goods.goods_id);
    ask(Language->marketui.refresh_title(refreshPrice), [request] { NetEngine->sendMessage(request); });
}
