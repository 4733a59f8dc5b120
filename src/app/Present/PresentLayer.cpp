#include "app/Present/PresentLayer.h"

#include <algorithm>

#include "app/DataCenter/DyPersent.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Present/PersentBuyLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/QvWidget/TabGroup.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/Replies.h"
#include "app/public/boards/Showcase.h"
#include "app/public/items/GoodsCells.h"
#include "app/public/text/TextFit.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Shops.h"
#include "shop.pb.h"

using namespace engine;

namespace {

struct Tab {
    std::string name;
    int shop_id;
};
const Tab tabs[] = {{"fenzuan", 2}, {"kejibi", 3}, {"jinbi", 1}, {"youqingdian", 4}};

constexpr int cardsOnAShelf = 4;
constexpr Size shelfSize{872, 258};
constexpr std::size_t shelvesInSight = 2;
constexpr double lowShelf = 0.92;  // the scale at which a third shelf shows its edge, so that players find it
constexpr double cardStep = 214;
constexpr double margin = 2, widestName = 172, widestLimit = 144, widestPrice = 116;

// Returns the background of a pack: gold for week and month cards, which pay every day. Other packs vary, so that
// neighbours on a shelf differ.
std::string cardOf(const MallRow& pack) {
    constexpr int colours = 4;
    if (shops::isCard(pack)) return "UI/presentUI/ware/card.png";
    return formatted("UI/presentUI/ware/{}.png", std::abs(pack.gift_id) % colours + 1);
}

}  // namespace

PresentLayer::PresentLayer(int firstTab, std::function<void(int)> chosen)
    : uimap(QVutil->createSceneNode("PresentUI/Node_presentshop")), chosen(std::move(chosen)) {
    addChild(uimap.root);
    CTGuideManage->initGuideOnPresentLayer(uimap);
    addTabs(std::clamp<int>(firstTab, LB_PINK, LB_FRIEND));
    showcase::placeBoard(uimap, showcase::Top::manyTabs);
    showcase::showHost(uimap, edition().hosts.gifts);
    QvSound->PlayJapanPetSound(pets::petOfSkin(edition().hosts.gifts), PetVoice::libao);
    listenTo(*this, QvEvent::UpdateDayData, [this](int page) {
        if (page == DyPersent->LB) updatePresentContent();
    });
    onSuccess<wire::SBuyMall>(*this, [this] { updatePresentContent(); });
}

void PresentLayer::addTabs(int firstTab) {
    const auto group = makeTabGroup(uimap, namesOf(tabs, &Tab::name), {"Image_{}2", "Image_{}3"});
    group->addSubChangeCallback([this](int tab) { checkBoxCallFunc(tab); });
    group->setSelect(firstTab);
}

void PresentLayer::checkBoxCallFunc(int tab) {
    shop_id = tabs[tab - 1].shop_id;
    if (DyPersent->getMallRedPoint(shop_id)) DyPersent->setMallRedPoint(shop_id);
    updatePresentContent();
    CellList::of(uimap["ScrollView_libao"]).jumpToStart();
    chosen(tab);
}

void PresentLayer::updatePresentContent() {
    for (const Tab& tab : tabs) {
        uimap["Image_" + tab.name + "4"].setVisible(tab.shop_id == shop_id);
        uimap["Image_" + tab.name + "_tip"].setVisible(DyPersent->getMallRedPoint(tab.shop_id));
    }
    using Shelf = std::vector<const MallRow*>;
    std::vector<Shelf> shelves;
    for (const MallRow* pack : DyPersent->packsOnSale(shop_id)) {
        if (shelves.empty() || std::ssize(shelves.back()) == cardsOnAShelf) shelves.emplace_back();
        shelves.back().push_back(pack);
    }
    const double scale = shelves.size() > shelvesInSight ? lowShelf : 1;
    const auto showShelf = [scale](const LayoutMap& row, const Shelf& packs) {
        row["Image_di"].setScale(1 / scale, 1);
        fillSlots(row, "FileNode_", packs, [](const LayoutMap& card, const MallRow* pack) { showCard(card, *pack); });
        for (int i = 0; i < cardsOnAShelf; ++i) {
            Node& card = row[numbered("FileNode_", i + 1)];
            card.setPosition((i - (cardsOnAShelf - 1) / 2.0) * cardStep / scale, card.position().y);
        }
    };
    fillList(uimap["ScrollView_libao"], "PresentUI/Node_presentGroup", shelves, showShelf,
             {.cell = {shelfSize.width, shelfSize.height * scale}, .margin = margin, .scale = scale});
}

void PresentLayer::showCard(const LayoutMap& card, const MallRow& pack) {
    const bool onSale = DyPersent->canBuy(pack);
    card.image("Image_icon").load(IconPath->presentIcon(pack.gift_icon_id));
    card.image("Image_di").load(cardOf(pack));
    card["Image_icon"].setVisible(onSale);
    for (const char* part : {"Image_di", "Image_limitdi", "Image_price", "Image_money"})
        card.image(part).setGrey(!onSale);
    card["Image_buy3"].setVisible(!onSale);
    card.text("Text_name_M").setText(pack.gift_name);
    card.text("Text_limit").setText(limitText(pack));
    fitWidth(card.text("Text_name_M"), widestName);
    fitWidth(card.text("Text_limit"), widestLimit);
    card.image("Image_money").load(IconPath->getPropIcon(shops::currencyOf(pack)));
    card.text("Text_money_M").setText(QVutil->getNumString(pack.price));
    fitWidth(card.text("Text_money_M"), widestPrice);
    showCardGlow(card["Image_di"], pack, 20);
    onTap(card["Image_di"], [&pack] { ScreenLayer::open<PersentBuyLayer>(pack); });
}
