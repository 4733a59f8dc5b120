#include "app/Menu/MenuSceneLayer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/Menu/CuisineTabs.h"
#include "app/Menu/DishCard.h"
#include "app/Menu/MenuDetailLayer.h"
#include "app/Menu/MenuGetLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RecipeEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Bars.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "menu.pb.h"
#include "rules/formulas/Bars.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {

const Offer offer(Ways::recipeBook, opens<MenuSceneLayer>);

constexpr int recipeBookPage = 28;

constexpr double topSlide = 112, bottomSlide = 640, slideTime = 0.5;

constexpr int cardsInLine = 5;
constexpr Size cardSize{238, 510}, tallCardSize{238, 748};  // tall ones where the list has room for them
constexpr double lowestForTall = 620;
constexpr double tabsTop = 632, listGrowth = 0.8, listRim = 54, listMargin = 5;
constexpr double boardRim = 62;  // above and below the cards together

constexpr Vec2 dotBesideTab{52, 18};

}  // namespace

MenuSceneLayer::MenuSceneLayer(int menu_id) : guideMenu(menu_id) {
    QVutil->clearCache();
    load("MenuUI/menuUI_bag");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    CTGuideManage->initGuideOnMenuSceneLayer(uimap, *this);
    fitBook(uimap["Node_bottom"], size().width);
    place();
    makeTabs();

    closesOn("Button_guanbi", backKey);
    on(QvEvent::updateMenuCallBack, [this] { updateCallBack(); });
    on(QvEvent::menuGridCallBack, [this](const MenuSlot& slot) { refresh(slot.menuId); });
    on(QvEvent::updateMenuDetailLvelGird, [this](int menu_id) { refresh(menu_id); });  // the recipe's bar has grown
    on(QvEvent::updateMenuLvel, [this](int menu_id) { refresh(menu_id); });
    whenEntered([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdHeldOff);
        SDKCenter->reportPage(recipeBookPage);
    });
    whenLeft([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        QVutil->clearCache();
    });
    CTGuideManage->menuCheckGuide(1);
}

// ---- coming and going ----

void MenuSceneLayer::place() {
    const double half = size().height / 2, more = size().height - phoneHeight;
    Node &top = uimap["Node_top_l"], &bottom = uimap["Node_bottom"];
    ScrollView& list = uimap.scroll("ScrollView_bag");
    const double lift = tabsTop * (1 - bottom.scale().y);  // the gap that a smaller book would leave below the top bar
    const double longer = more * listGrowth + lift / bottom.scale().y;
    list.setSize({list.size().width, list.size().height + longer});
    list.setPosition(list.position() - Vec2{0, longer});

    const Vec2 topHome = top.position(), bottomHome{0, half - phoneHeight + lift};
    addHelpButton(top, MENU_HELP, DyHelperModule::TOP_NODE_POS);
    top.setPosition(topHome + Vec2{0, topSlide});
    top.run(eased(easeOut, moveTo(slideTime, topHome)));
    bottom.setPosition(bottomHome - Vec2{0, bottomSlide + more});
    bottom.run(eased(easeOut, moveTo(slideTime, bottomHome)));
}

void MenuSceneLayer::slideOut() {
    if (std::exchange(leaving, true)) return;
    Node &top = uimap["Node_top_l"], &bottom = uimap["Node_bottom"];
    top.stopAllActions();
    bottom.stopAllActions();
    top.run(eased(easeIn, moveBy(slideTime, {0, topSlide})));
    bottom.run(sequence(eased(easeIn, moveBy(slideTime, {0, phoneHeight - bottomSlide - size().height})), call([this] {
                            removeFromParent();
                            QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MENU_REDPOINT);
                        })));
}

// ---- tabs ----

void MenuSceneLayer::makeTabs() {
    Node& bottom = uimap["Node_bottom"];
    auto tabs = CuisineTabs::of(bottom);
    for (const auto& tab : tabs) {
        auto dot = make<Image>(IconPath->getRedPintIcon());
        const Vec2 middle = bottom.fromWorld(tab.normal->worldPosition());
        dot->setPosition(middle + dotBesideTab);
        bottom.addChild(dot);
        checkBoxRedPoints.push_back(dot);
        setRedPoint(static_cast<int>(checkBoxRedPoints.size()));
    }
    const auto group = ImageCheckBox->initGroup(std::move(tabs), [this](int cuisine) { initMenuUI(cuisine); });
    ImageCheckBox->setSelectIndex(group, 1);
}

void MenuSceneLayer::setRedPoint(int cuisine) {
    checkBoxRedPoints[cuisine - 1]->setVisible(MenuData->checkRedPoint({}, cuisine));
}

// ---- cards ----

void MenuSceneLayer::initMenuUI(int cuisine) {
    auto rows = MenuData->getMenuDataForType(cuisine);
    MenuData->menuTypeDataSort(rows);
    menuIds.clear();
    for (const MenuRow* row : rows) menuIds.push_back(row->menu_id);
    const auto fill = [this](const LayoutMap& card, int menu_id) { setMenuCellData(card, menu_id); };
    const double high = uimap["ScrollView_bag"].size().height - 2 * listMargin;
    const bool tall = high >= lowestForTall;
    const double scale = tall ? std::min(1.0, high / tallCardSize.height) : 1;
    const ListShape cards{.cell = {cardSize.width, (tall ? tallCardSize : cardSize).height * scale},
                          .margin = listMargin,
                          .across = cardsInLine,
                          .scale = scale};
    fillGrid(uimap["ScrollView_bag"], tall ? "MenuUI/Node_bagItem_tall" : "MenuUI/Node_bagItem", menuIds, fill, cards)
        .jumpToStart();

    // The board ends below its last row of cards.
    const double lines = std::max(1.0, std::ceil(static_cast<double>(rows.size()) / cards.across));
    Node& board = uimap["Image_bg"];
    const double highest = uimap["ScrollView_bag"].size().height + listRim;
    board.setSize({board.size().width, std::min(lines * cards.cell.height + boardRim, highest)});
}

void MenuSceneLayer::setMenuCellData(const LayoutMap& map, int menu_id) {
    const MenuRow& row = *ConfigData->st_menu.find(menu_id);
    const UnlockMenuData* menu = MenuData->findMenu(menu_id);

    map.widget("Image_quality").setSwallow(false);
    map.image("Image_icon").load(IconPath->getMenuIcon(menu_id));
    map.image("Image_quality").load(nicheOf(row, "tall"));
    map.text("Text_name").setText(row.menu_name);
    map.text("Text_time_num_M").setText(Language->menuui.menu_making_time(row.menu_info));
    map["Image_menu_qualityKE"].setVisible(edition().badgesRecipes);
    if (edition().badgesRecipes) map.image("Image_menu_qualityKE").load(IconPath->getMenuTypeImageKE(row.menu_quality));
    map["REDPOINT"].setVisible(MenuData->checkRedPoint(menu_id));

    for (const char* locked : {"Image_zhezhao", "Image_unlockbar", "Button_unlock"}) map[locked].setVisible(!menu);
    for (const char* learned : {"Text_menulvl_M", "Image_lvlbar", "Button_produce"}) map[learned].setVisible(menu);
    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot)
        map["Image_caigezi" + std::to_string(slot)].setVisible(menu);
    if (menu) return showLearned(map, menu_id, *menu);

    const std::int64_t chips = MenuData->getMenuChipNumber(row.menu_chip_id);
    map.text("Text_jindu1_M").setText(std::to_string(chips));
    map.text("Text_jindu2_M").setText(std::to_string(row.menu_chip_num));
    map.get<LoadingBar>("LoadingBar_1").setPercent(barPercent(chips, row.menu_chip_num));
    map.widget("Image_quality").setTouchEnabled(false);
    onTap(map["Button_unlock"], [this, menu_id] { learn(menu_id); });
}

void MenuSceneLayer::showLearned(const LayoutMap& map, int menu_id, const UnlockMenuData& menu) {
    map.text("Text_menulvl_M").setText("Lv." + std::to_string(menu.level));
    const auto [exp, needed] = recipes::levelBar({menu.level, menu.exp}, ConfigData->st_menu_lv);
    map.get<LoadingBar>("LoadingBar_lvl").setPercent(barPercent(exp, needed));

    for (int slot = 1; slot <= MenuDataModule::slotCount; ++slot) {
        const LayoutMap mark = QVutil->createMap(map["Image_caigezi" + std::to_string(slot)]);
        const FoodData* dish = slot <= menu.unlock_num ? menu.food(slot) : nullptr;
        const int grade = dish ? MenuData->getMenuScorePassScore(menu_id, dish->score) : 0;
        mark["Image_lock"].setVisible(slot > menu.unlock_num);
        Image& letters = mark.image("Image_score");
        letters.setVisible(grade > 0);
        if (grade > 0) letters.load(IconPath->getMenuScoreImage(grade));
    }
    map.widget("Image_quality").setTouchEnabled(true);
    onTap(map["Image_quality"], [this, menu_id] { openDetail(menu_id); });
    onTap(map["Button_produce"], [this, menu_id] { TouchOpenProduce(menu_id); });
}

void MenuSceneLayer::refresh(int menu_id) {
    if (std::ranges::count(menuIds, menu_id) > 0) CellList::of(uimap["ScrollView_bag"]).refresh();
}

// ---- what the cards do ----

std::vector<int> MenuSceneLayer::ownMenuData() const {
    std::vector<int> owned;
    for (const int menu_id : menuIds) {
        if (MenuData->isUnlockMenuPass(menu_id)) owned.push_back(menu_id);
    }
    return owned;
}

void MenuSceneLayer::openDetail(int menu_id) { addChild(make<MenuDetailLayer>(menu_id, ownMenuData())); }

void MenuSceneLayer::TouchOpenProduce(int menu_id) {
    if (!MenuData->isUnlockMenuPass(menu_id)) return MoveMessage->show(Language->menuui.menu_not);
    FastSkipHelper->skipView(FastSkipHelperModule::UI_ID_Menu_Produce, menu_id);
}

void MenuSceneLayer::learn(int menu_id) {
    if (!MenuData->checkRedPoint(menu_id)) return MoveMessage->show(Language->menuui.not_enought_chip);
    const std::string& name = ConfigData->st_menu.find(menu_id)->menu_name;
    ask(*this, Language->menuui.is_learn_menu(name), [this, menu_id] {
        learning.insert(menu_id);
        wire::CUnlockMenu request;
        request.set_menu_id(menu_id);
        NetEngine->sendMessage(request, false);
    });
}

void MenuSceneLayer::updateCallBack() {
    const auto known = std::ranges::find_if(learning, [](int menu_id) { return MenuData->isUnlockMenuPass(menu_id); });
    if (known == learning.end()) return;  // none of the recipes that this book has asked for
    const int learned = learning.extract(known).value();
    MenuData->newUnlockMenuData.erase(learned);
    addChild(make<MenuGetLayer>(learned));
    refresh(learned);
    setRedPoint(ConfigData->st_menu.find(learned)->cuisine);
}

LayoutMap MenuSceneLayer::CheckGuide(bool two_guide) const {
    const bool second = two_guide && RoleData->player_info.guide >= tutorial::petLesson;
    const int wanted = second ? CTGuideManageModule::Guide_MenuID : guideMenu;
    const auto found = std::ranges::find(menuIds, wanted);
    if (found == menuIds.end()) return {};
    return CellList::of(uimap["ScrollView_bag"]).bringIntoSight(static_cast<int>(found - menuIds.begin()));
}
