#include "app/Furniture/FurnitureLayer.h"

#include <algorithm>
#include <utility>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/RoleData.h"
#include "app/Furniture/ItemNuberLayer.h"
#include "app/Furniture/SellLayer.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/TabColumn.h"
#include "app/QvWidget/TabGroup.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/events/ShopEvents.h"
#include "app/models/AdornSaving.h"
#include "app/public/CTGuideManage.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/QvSound.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/FurnitureTexts.h"
#include "app/texts/ProfileTexts.h"
#include "engine/Log.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {

constexpr double slideTime = 0.5, topAway = 140;
constexpr double widestPanel = 1448, besidePanel = 16;
constexpr double tabPitch = 168, categoryPitch = 97, categoryScroll = 99;
constexpr int categoriesInSight = 4;
constexpr Size cardSize{264, 430}, themeCardSize{614, 430}, uprightThemeCardSize{480, 600};
constexpr double cardGap = 12, widestGap = 96, largestCard = 1.16, leastShrinking = 0.82, themeNameAboveFoot = 44;
constexpr double underAwning = 620;  // from this height on, a list has room for an awning above its cards
constexpr double shopCarAnimationTime = 0.6, shopCarAnimationScale = 0.1;
constexpr int purchasePage = 21, shopPage = 35;  // page numbers in the reports to the platform

constexpr std::string_view tabNames[] = {"goumai", "cangku", "shoucang", "gouwuche"};
constexpr std::string_view categoryNames[] = {"zhuti", "diban",    "zhuoyi", "shouyintai", "zaotai",
                                              "qiang", "qiangshi", "dishi",  "men"};

constexpr TabStyle tabStyle{"Image_{}2", "Image_{}1"};

// Returns the shape of a list of cards, which grow with the height of the list.
ListShape cardsIn(const Node& list) {
    const double scale = std::min(largestCard, (list.size().height - 2 * cardGap) / cardSize.height);
    return {
        .cell = {cardSize.width * scale, cardSize.height * scale}, .gap = cardGap, .margin = cardGap, .scale = scale};
}

// Spreads a few cards over the wall. If they only just don't fit, all become a little smaller.
ListShape spread(ListShape shape, double cards, double wall) {
    if (cards < 1) return shape;
    const double fitting = (wall - (cards + 1) * cardGap) / cards / shape.cell.width;
    if (fitting < 1 && fitting > leastShrinking) {
        shape.cell = {shape.cell.width * fitting, shape.cell.height * fitting};
        shape.scale *= fitting;
    }
    const double left = wall - cards * shape.cell.width;
    shape.gap = std::clamp(left / (cards + 1), cardGap, widestGap);
    shape.margin = std::max(cardGap, (left - (cards - 1) * shape.gap) / 2);
    return shape;
}

// How many cards are in sight at once.
std::size_t placesIn(const ListShape& shape, double wall) {
    return static_cast<std::size_t>((wall - cardGap) / (shape.cell.width + cardGap));
}

// Hangs the outline of a card on the wall for each free place of the list.
void showFreePlaces(Node& places, const Node& list, const ListShape& shape, std::size_t cards, std::size_t all) {
    places.removeAllChildren();
    for (std::size_t free = cards; free < all; ++free) {
        const auto outline = make<Image>("UI/furnitureUI/furniture_place.png");
        outline->setPosition(list.position() +
                             Vec2{shape.margin + (double(free) + 0.5) * shape.cell.width + double(free) * shape.gap,
                                  list.size().height / 2});
        outline->setScale(shape.scale);
        places.addChild(outline);
    }
}

FurnitureEntry entryOf(const FurnitureGoods& goods, int number = 1) {
    return {goods.furniture, std::max(goods.furniture->start_level, 1), number, goods.terms};
}

std::vector<FurnitureEntry> entriesOf(const std::vector<FurnitureGoods>& offer) {
    std::vector<FurnitureEntry> entries;
    for (const auto& goods : offer) entries.push_back(entryOf(goods));
    return entries;
}

std::vector<FurnitureEntry> storedEntries(int furniture_type) {
    std::vector<FurnitureEntry> entries;
    for (const auto& [config_id, copies] : CTAdornData->getSortAdornData(furniture_type)) {
        for (const auto& [level, ids] : copies)
            entries.push_back({ConfigData->st_res_furniture.find(config_id), level, static_cast<int>(ids.size())});
    }
    return entries;
}

std::vector<FurnitureEntry> cartEntries() {
    std::vector<FurnitureEntry> entries;
    for (const auto& [goods, number] : FurnitureData->getSortShopCarData()) entries.push_back(entryOf(goods, number));
    return entries;
}

}  // namespace

FurnitureLayer::FurnitureLayer(int furniture_id, int tab)
    : EditingScreen("FurnitureUI/furnitureScene", FURNITURE_HELP), guideFurnitureId(furniture_id) {
    if (const auto* row = ConfigData->st_res_furniture.find(furniture_id)) openingCategory = row->furniture_type + 1;
    Node& panel = uimap["Node_center"];
    panel.setSize({std::min(widestPanel, size().width - 2 * besidePanel), size().height});
    Layouts::arrange(panel);
    uimap["Node_empty"].setScale(cardsIn(uimap["ScrollView_2"]).scale);
    closesOn(backKey);
    onTap(uimap["Button_down"], [this] { enterPreViewState(); });

    for (const char* list : {"ScrollView_1", "ScrollView_2", "ScrollView_3", "Node_empty"})
        uimap[list].setVisible(false);
    uimap["CheckBox_shoucang"].setVisible(false);
    Node& cartTab = uimap["CheckBox_gouwuche"];
    cartTab.setPosition(cartTab.position() - Vec2{tabPitch, 0});
    tabs = makeTabGroup(uimap, namesOf(tabNames), tabStyle);
    categories = makeTabGroup(uimap, namesOf(categoryNames), tabStyle);
    tabs->addSubChangeCallback([this](int chosen) { chooseTab(chosen); });
    categories->addSubChangeCallback([this](int chosen) { contentGroupCallfunc(chosen); });
    categories->setUnSelected(zhuti);  // leads from a set's goods back to the sets
    tabs->setSelect(tab >= goumai && tab <= gouwuche ? tab : goumai);

    topPlace = uimap["Node_top"].position();
    panelPlace = panel.position();
    stepAside();
    exitPreViewState();

    on(QvEvent::SaveBtnCallfunc, [this] { SaveBtnCallfunc(); });
    for (const auto& event : {QvEvent::updateTipContent, QvEvent::shopBuySuccess, QvEvent::MapEnterFinish})
        on(event, [this] { updateTipContent(); });
    on(QvEvent::updateGouMaiScrollView, [this] {
        if (saveTipIndex == goumai) updateTipContent();
    });
    whenEntered([] {
        QvSound->ChangeMusic(QvSound->music.bgm_furniture);
        QvSound->clearMapScaleSound(QvSoundModule::crowdHeldOff);
        CTTileData->closeRing();
        SDKCenter->reportPage(shopPage);
    });
    whenLeft([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        QvEventCenter->DispichEvent(QvEvent::setMainMissionVisible, true);
    });
    QvEventCenter->DispichEvent(QvEvent::pauseEventListener);
    CTGuideManage->initGuideOnFurnitureLayer(uimap, *this);
}

// ---- coming and going ----

void FurnitureLayer::slide(bool in, std::function<void()> done) {
    away = !in;
    Node &top = uimap["Node_top"], &panel = uimap["Node_center"], &background = uimap["Image_background"];
    for (Node* part : {&top, &panel, &background}) part->stopAllActions();
    const auto ease = in ? easeOut : easeIn;
    top.run(eased(ease, moveTo(slideTime, in ? topPlace : topPlace + Vec2{0, topAway})));
    background.run(fadeTo(slideTime, in ? 255 : 0));
    panel.run(sequence(eased(ease, moveTo(slideTime, in ? panelPlace : Vec2{panelPlace.x, -panelPlace.y})),
                       call([done = std::move(done)] {
                           if (done) done();
                       })));
}

void FurnitureLayer::stepAside() {
    away = true;
    setVisible(false);
    for (const char* part : {"Node_top", "Node_center", "Image_background"}) uimap[part].stopAllActions();
    uimap["Node_top"].setPosition(topPlace + Vec2{0, topAway});
    uimap["Node_center"].setPosition(panelPlace.x, -panelPlace.y);
    uimap["Image_background"].setOpacity(0);
}

void FurnitureLayer::enterPreViewState() {
    if (away) return;
    slide(false, [this] {
        QvEventCenter->DispichEvent(QvEvent::showPreViewLayer, {1, 2, 3});
        setVisible(false);
        QvEventCenter->DispichEvent(QvEvent::OpenDressUpLayerForFurniture);
    });
}

void FurnitureLayer::exitPreViewState() {
    if (closed) return;
    setVisible(true);
    slide(true, [this] {
        if (!std::exchange(arrived, true)) CTGuideManage->furnitureCheckGuide(1);
    });
    updateTipContent();  // the warehouse and the cart may have changed while the map was open
}

void FurnitureLayer::giveUp() {
    if (std::exchange(closed, true)) return;
    CTAdornData->CancelPreviewData();
    FurnitureData->clearShopCarData();
    slide(false, leaveEditing);
}

// ---- tabs and categories ----

void FurnitureLayer::chooseTab(int tab) {
    if (tab == shoucang) {
        tabs->setSelect(saveTipIndex);
        tabs->setSelectFonts(saveTipIndex);
        return MoveMessage->show(Language->not_open);
    }
    if (std::exchange(saveTipIndex, tab) == tab) return;
    for (const char* list : {"Image_rail", "ScrollView_1", "ScrollView_2"}) uimap[list].setVisible(tab != gouwuche);
    uimap["ScrollView_3"].setVisible(tab == gouwuche);
    FurnitureData->resetSavePre();
    updateLeftCheckBox();

    const int category = std::max(std::exchange(openingCategory, 0), tab == goumai ? zhuti : zhuti + 1);
    ScrollView& column = uimap.scroll("ScrollView_1");
    const double raised = std::max(0, category - categoriesInSight) * categoryScroll;
    column.setInnerPosition({0, std::min(0.0, column.innerPosition().y + raised)});
    categories->setSelect(category);
}

// Updates the column of categories. The category of the sets is only for goods, as nothing else comes in sets.
void FurnitureLayer::updateLeftCheckBox() {
    uimap["CheckBox_zhuti"].setVisible(saveTipIndex == goumai);
    ScrollView& column = uimap.scroll("ScrollView_1");
    stackTabs(column, categoryPitch);
    column.jumpTo(ScrollView::End::top);
}

void FurnitureLayer::contentGroupCallfunc(int category) {
    // If the category was not chosen in the column, selects it there first, which calls this again.
    if (categories->getCurrentIndex() != category) return categories->setSelect(category);
    saveContentIndex = category;
    fristThemeType = 0;
    if (saveTipIndex == goumai && !FurnitureData->isShopData()) {
        requests::shop(Adorn_Type);
    }
    showList();
    CellList& list = CellList::of(listView());
    list.jumpToStart();
    if (guideIndex() < std::ssize(entries)) list.bringIntoSight(guideIndex());
}

// ---- the lists ----

// Updates the list and the totals. The list stays where the player has scrolled it to.
void FurnitureLayer::updateTipContent() {
    if (isVisible() && !away) showList();
    showTotals();
}

Node& FurnitureLayer::listView() const { return uimap[saveTipIndex == gouwuche ? "ScrollView_3" : "ScrollView_2"]; }

void FurnitureLayer::showList() {
    const int furniture_type = saveContentIndex - 1;
    if (saveTipIndex == cangku) return showEntries(storedEntries(furniture_type), CardKind::stored);
    if (saveTipIndex == gouwuche) return showEntries(cartEntries(), CardKind::inCart);
    if (saveTipIndex != goumai) return;
    if (saveContentIndex == zhuti && !fristThemeType) return showThemes();
    showEntries(entriesOf(fristThemeType ? FurnitureData->getSortCommodityDataFromThemeType(fristThemeType)
                                         : FurnitureData->getSortCommodityDataFromType(furniture_type)),
                CardKind::goods);
}

void FurnitureLayer::showThemes() {
    entries.clear();
    uimap["Node_places"].removeAllChildren();
    for (const char* part : {"Node_empty", "Image_awning"}) uimap[part].setVisible(false);
    std::vector<const FurnitureRow*> samples;  // a piece of each set
    for (const auto& [theme_type, pieces] : FurnitureData->getTemeFurnitureData()) samples.push_back(pieces.front());
    // Two cards are side by side. They are upright if the list is high enough.
    const Size room = listView().size();
    const bool upright = room.height >= uprightThemeCardSize.height;
    const Size whole = upright ? uprightThemeCardSize : themeCardSize;
    const double scale = std::min(1.0, (room.width - 3 * cardGap) / 2 / whole.width);
    const auto fill = [this, upright, whole](const LayoutMap& card, const FurnitureRow* sample) {
        card["Text_name"].setPosition(0, themeNameAboveFoot - whole.height / 2);
        card.text("Text_name").setText(nameOf(*sample).set);
        const std::string picture = formatted("UI/Icon/theme/{}{}.png", upright ? "upright/" : "", sample->theme_type);
        if (IconPath->checkFile(picture)) card.image("Image_bg").load(picture);
        onTap(card["Image_bg"], [this, theme_type = sample->theme_type] {
            fristThemeType = theme_type;
            showList();
            CellList::of(listView()).jumpToStart();
        });
    };
    fillList(listView(), "FurnitureUI/Node_furnituretheme", samples, fill,
             {.cell = {whole.width * scale, whole.height * scale}, .gap = cardGap, .margin = cardGap, .scale = scale});
}

void FurnitureLayer::showEntries(std::vector<FurnitureEntry> shown, CardKind kind) {
    entries = std::move(shown);
    uimap["Node_empty"].setVisible(entries.empty());
    uimap["Text_emptycart"].setVisible(kind == CardKind::inCart);
    uimap["Text_emptykind"].setVisible(kind != CardKind::inCart);
    uimap["Image_awning"].setVisible(listView().size().height >= underAwning);
    const auto fill = [this, kind](const LayoutMap& card, const FurnitureEntry& entry) {
        showFurnitureCard(
            card, entry, kind, [this, entry] { look(entry); },
            [this, entry, root = Weak<Node>(card.root)] { act(entry, QVutil->createMap(*root)); });
    };
    const Node& list = listView();
    const std::size_t inSight =
        entries.empty() || kind == CardKind::goods ? 0 : placesIn(cardsIn(list), list.size().width);
    const std::size_t places = std::max(entries.size(), inSight);
    const ListShape shape = spread(cardsIn(list), double(places), list.size().width);
    fillList(listView(), "FurnitureUI/Node_item", entries, fill, shape);
    showFreePlaces(uimap["Node_places"], list, shape, entries.size(), places);
}

int FurnitureLayer::guideIndex() const {
    const auto idOf = [](const FurnitureEntry& entry) { return entry.furniture->furniture_id; };
    return static_cast<int>(std::ranges::find(entries, guideFurnitureId, idOf) - entries.begin());
}

std::optional<FurnitureLayer::Card> FurnitureLayer::cardAt(int index) {
    const LayoutMap card = index < std::ssize(entries) ? CellList::of(listView()).cellAt(index) : LayoutMap();
    if (!card) return std::nullopt;
    const FurnitureEntry entry = entries[static_cast<std::size_t>(index)];
    return Card{entry.furniture->furniture_id, card, [this, entry] { look(entry); },
                [this, entry, card] { act(entry, card); }};
}

std::optional<FurnitureLayer::Card> FurnitureLayer::CheckGuide() { return cardAt(guideIndex()); }

std::optional<FurnitureLayer::Card> FurnitureLayer::getGuideNeed(int type) {
    return type == 1 ? cardAt(0) : std::nullopt;
}

// ---- what a card does ----

void FurnitureLayer::look(const FurnitureEntry& entry) {
    if (away) return;
    const int config_id = entry.furniture->furniture_id;
    if (saveTipIndex == goumai) {
        if (const auto goods = FurnitureData->getShopDataFromFurniture(config_id)) lookAtGoods(*goods);
    } else if (saveTipIndex == cangku) {
        const auto id = CTAdornData->getRemoveBagId(config_id, entry.level);
        id ? preview(*entry.furniture, entry.level, *id) : showList();
    }
}

// Tries a piece out on the map. If the player already has one in the warehouse or the cart, it is used first. Otherwise
// one is added to the cart.
void FurnitureLayer::lookAtGoods(const FurnitureGoods& goods) {
    const auto& player = RoleData->player_info;
    const ShopRow& terms = *goods.terms;
    const FurnitureRow& furniture = *goods.furniture;
    if (player.level < terms.player_level) return MoveMessage->show(Language->playlevel_less_than(terms.player_level));
    if (player.ct_level < terms.res_level)
        return MoveMessage->show(Language->furnitureui.not_reach_level_preview(terms.res_level));
    if (goods.buy_num >= terms.times) return MoveMessage->show(Language->furnitureui.max_buy_times);
    if (const auto stored = CTAdornData->getBagAdornData(furniture.furniture_id))
        return preview(furniture, stored->level, stored->id);
    if (!CTAdornData->getUnplacedNums(furniture.furniture_id)) FurnitureData->addShopCarData(furniture.furniture_id);
    showTotals();
    preview(furniture, furniture.start_level, 0);
}

void FurnitureLayer::preview(const FurnitureRow& furniture, int level, int id) {
    FurnitureData->setSavePre({furniture.furniture_type, furniture.furniture_id, level, id});
    enterPreViewState();
    QvEventCenter->DispichEvent(QvEvent::AddPreviewNode);
}

void FurnitureLayer::act(const FurnitureEntry& entry, const LayoutMap& card) {
    if (away) return;
    const FurnitureRow& furniture = *entry.furniture;
    if (saveTipIndex == cangku) {
        const auto ids = SellLayer::idsToSell(furniture.furniture_id, entry.level);
        if (ids.empty()) return MoveMessage->show(Language->furnitureui.not_save_furniture);
        return addChild(make<SellLayer>(furniture, entry.level, static_cast<int>(ids.size())));
    }
    if (saveTipIndex == gouwuche) return addChild(make<ItemNuberLayer>(furniture.furniture_id));
    if (const auto goods = FurnitureData->getShopDataFromFurniture(furniture.furniture_id)) addToCart(*goods, card);
}

void FurnitureLayer::addToCart(const FurnitureGoods& goods, const LayoutMap& card) {
    const auto& player = RoleData->player_info;
    const ShopRow& terms = *goods.terms;
    const FurnitureRow& furniture = *goods.furniture;
    if (goods.buy_num >= terms.times) return MoveMessage->show(Language->furnitureui.max_buy_times);
    if (player.level < terms.player_level) return MoveMessage->show(Language->playlevel_less_than(terms.player_level));
    if (player.ct_level < terms.res_level)
        return MoveMessage->show(Language->furnitureui.not_ct_level(terms.res_level));
    const int config_id = furniture.furniture_id;
    const int owned = CTAdornData->getAdornNumForType(config_id, furniture.furniture_type) +
                      FurnitureData->getShopCarNumber(config_id);
    if (!decorations::mayOwn(furniture, owned + 1))
        return Alert->show(Language->adorn.maxn_nums_adorn + std::to_string(furniture.max_num));
    addShopCarAnimation(card.image("Image_furniture"));
    FurnitureData->addShopCarData(config_id);
    showTotals();
}

void FurnitureLayer::addShopCarAnimation(const Image& icon) {
    const auto flying = make<Image>(icon.path());
    flying->setAnchor({0.5, 0.5});
    flying->setPosition(fromWorld(icon.worldPosition()));
    addChild(flying);
    flying->run(moveTo(shopCarAnimationTime, fromWorld(uimap["Image_4"].worldPosition())));
    flying->run(sequence(scaleTo(shopCarAnimationTime, shopCarAnimationScale), remove()));
}

// ---- saving ----

void FurnitureLayer::SaveBtnCallfunc() {
    const auto verdict = FurnitureData->isClearShopCar();
    if (verdict != FurnitureDataModule::diamondsForCoins) return save(verdict);
    const auto missing = FurnitureData->totalCost().adorn_coin - RoleData->player_info.adorn_coin;
    ask(*this,
        Language->furnitureui.furniture_coin_pink_diamond +
            Language->informationui.consume_diamond_change_name(missing) + "。",
        [this] { save(FurnitureDataModule::payable); });
}

void FurnitureLayer::save(FurnitureDataModule::Verdict verdict) {
    if (AdornSaving->isUnderWay() || closed) return;
    CTGuideManage->CheckSaveGuide(verdict);
    if (verdict == FurnitureDataModule::restaurantTooLow) return MoveMessage->show(Language->furnitureui.not_level);
    if (verdict == FurnitureDataModule::playerTooLow) return MoveMessage->show(Language->not_enough_playlevel);
    if (verdict > FurnitureDataModule::nothingToPay)
        return FastSkipHelper->skipLB(Language->furnitureui.not_prop_skip[verdict], LB_PINK);
    // Otherwise the ring on the map would still offer what fitted its piece before the save.
    CTTileData->closeRing();
    const auto changes = CTAdornData->SavePreviewData();
    if (!changes) return;
    if (!FurnitureData->isShopCarEmpty()) SDKCenter->reportPage(purchasePage);
    AdornSaving->send(*changes);
}
