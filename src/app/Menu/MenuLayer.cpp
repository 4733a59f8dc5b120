#include "app/Menu/MenuLayer.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/IconPath.h"
#include "app/Menu/CuisineTabs.h"
#include "app/Menu/DishCard.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/events/RecipeEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/FriendTexts.h"
#include "app/texts/LeagueTexts.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "friend.pb.h"
#include "menu.pb.h"
#include "rules/Days.h"

using namespace engine;

namespace {

constexpr Size bookRoom{1252, 636};  // size of the book in the layout, including its tabs
constexpr double topBar = 84, besideBook = 24, rimOfBook = 30;
constexpr double fourDishes = 1500;  // width of the book that shows four dishes side by side
const ListShape recipeRows{.cell = {0, 99}, .gap = 10, .margin = 10};

// Changes the captions of a cell for the league, where dishes are entered, not sold.
void speakOfLeague(const LayoutMap& cell) {
    cell.image("Image_yishangjia").load("UI/leagueUI/word/MSLS_yitianjia.png");
    for (const auto& [button, word] : {std::pair("Button_onsale", "tianjia"), {"Button_offsale", "xiajia"}}) {
        if (Node* has = cell.find(button))
            QVutil->createMap(*has).image("Image_word").load(formatText("UI/leagueUI/word/MSLS_%s.png", word));
    }
}

// Returns an extra line for the question before this dish leaves the menu. If some of its ingredients have run out, it
// can go on sale again only with fresh ones.
std::string farewellTo(const FoodData& dish) {
    return spentIngredients(dish).empty() ? "" : "\n" + Language->menuui.stays_off_menu;
}

wire::MainMenu entryOf(int menu_id, int gird_id, int price = 0) {
    wire::MainMenu entry;
    entry.set_menu_id(menu_id);
    entry.set_gird_id(gird_id);
    entry.set_sale_gold(price);
    return entry;
}

}  // namespace

MenuLayer::MenuLayer(Purpose purpose) : purpose(std::move(purpose)) {
    load("MenuUI/menuUI_onsale");
    if (this->purpose.parma) uimap.image("Image_biaoti").load("UI/menuUI/word/menu_word_choose.png");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    CTGuideManage->initGuideOnMenuLayer(uimap, *this);
    place();
    closesOn("Button_guanbi", backKey);
    on(QvEvent::updateMenuLayerGridUI, [this] {
        followReplacement();
        initMenuContentUI(shownMenu);
    });
    makeTabs();
    showEffect();
}

// Makes the book fill the room below the top bar. On narrow screens it shrinks until its frame fits, on long phones
// until four dishes fit between the margins for the camera.
void MenuLayer::place() {
    const double room = size().width - 2 * std::max(besideBook, cameraRoom(size()) - rimOfBook),
                 wanted = cameraRoom(size()) > 0 ? fourDishes : bookRoom.width, scale = std::min(1.0, room / wanted);
    const Size more{room / scale - bookRoom.width, (size().height - topBar) / scale - bookRoom.height};
    Node& book = uimap["Node_bottom"];
    book.setScale(scale);
    book.setSize(more);
    Layouts::arrange(book);
    book.setPosition(0, -size().height / 2);
}

void MenuLayer::makeTabs() {
    const MenuRow* first = ConfigData->st_menu.find(purpose.menu_id);
    auto tabs = CuisineTabs::of(uimap["Node_bottom"]);
    const int cuisine = first && first->cuisine <= static_cast<int>(tabs.size()) ? first->cuisine : 1;
    const auto group = ImageCheckBox->initGroup(std::move(tabs), [this](int chosen) { initMenuUI(chosen); });
    ImageCheckBox->setSelectIndex(group, cuisine);
}

// ---- recipes ----

void MenuLayer::initMenuUI(int cuisine) {
    auto rows = MenuData->getMenuDataForType(cuisine);
    MenuData->menuTypeDataSort(rows);
    const auto fill = [this](const LayoutMap& row, const MenuRow* recipe) { setListCellData(row, recipe->menu_id); };
    fillList(uimap["ScrollView_list"], "MenuUI/Node_menuList", rows, fill, recipeRows).jumpToStart();
    const bool hasWanted = std::ranges::count(rows, purpose.menu_id, &MenuRow::menu_id) > 0;
    choose(hasWanted ? purpose.menu_id : rows.empty() ? 0 : rows.front()->menu_id);
}

void MenuLayer::setListCellData(const LayoutMap& row, int menu_id) {
    Image& icon = row.image("Image_icon");
    icon.load(IconPath->getSmallMenuIcon(menu_id));
    icon.setGrey(!MenuData->isUnlockMenuPass(menu_id));
    row["Image_yishangjia"].setVisible(isOnSale(menu_id));
    if (purpose.parma) speakOfLeague(row);
    auto& box = row.get<CheckBox>("CheckBox_cailiao1");
    box.setSelected(menu_id == shownMenu);
    box.onSelect([this, menu_id, &box](bool selected) { selected ? choose(menu_id) : box.setSelected(true); });
}

void MenuLayer::choose(int menu_id) {
    initMenuContentUI(menu_id);
    CellList::of(uimap["ScrollView_choosetosell"]).jumpToStart();
}

bool MenuLayer::isOnSale(int menu_id, int gird_id) const {
    if (purpose.friend_id) return false;
    if (purpose.parma) return purpose.parma->holds(menu_id, gird_id);
    return gird_id ? MenuData->isMainMenuGridId(menu_id, gird_id) : MenuData->mainMenuData.contains(menu_id);
}

// ---- dishes ----

void MenuLayer::initMenuContentUI(int menu_id) {
    shownMenu = menu_id;
    CellList::of(uimap["ScrollView_list"]).refresh();
    dishes.clear();
    if (const UnlockMenuData* menu = MenuData->findMenu(menu_id)) {
        for (const auto& [slot, dish] : menu->food_datas) {
            if (slot <= menu->unlock_num) dishes.push_back(dish);
        }
    }
    showDishes(uimap["ScrollView_choosetosell"], "MenuUI/Node_salefood", dishes,
               [this](const LayoutMap& card, const FoodData& dish) { setContentCellData(card, dish); });
}

void MenuLayer::setContentCellData(const LayoutMap& map, const FoodData& dish) {
    const int menu_id = dish.menu_id, slot = dish.gird_id;
    const bool onSale = isOnSale(menu_id, slot);
    map["Image_yishangjia"].setVisible(onSale);
    map["Button_offsale"].setVisible(onSale);
    map["Button_onsale"].setVisible(!onSale);
    if (purpose.parma) speakOfLeague(map);
    onTap(map["Button_onsale"], [this, menu_id, slot] { putOn(menu_id, slot); });
    onTap(map["Button_offsale"], [this, menu_id, slot] { takeOff(menu_id, slot); });
}

Node* MenuLayer::checkGuide(int menu_id, int gird_id) const {
    const auto dish = std::ranges::find(dishes, gird_id, &FoodData::gird_id);
    if (menu_id != shownMenu || dish == dishes.end()) return nullptr;
    CellList& strip = CellList::of(uimap["ScrollView_choosetosell"]);
    return strip.bringIntoSight(static_cast<int>(dish - dishes.begin())).find("Button_onsale");
}

// ---- what the buttons do ----

// After a replacement, the new dish is the next to be replaced. If the player only took the old dish off the menu, no
// dish is replaced next.
void MenuLayer::followReplacement() {
    const auto& menu = MenuData->mainMenuData;
    if (menu.contains(purpose.change_menu.menu_id)) return;
    const auto heir = menu.find(std::exchange(replacing, 0));
    purpose.change_menu = heir == menu.end() ? MainMenu() : heir->second;
    hasReplaced = true;
}

// Returns the dish that this recipe would replace on the menu. At first that is the dish that the player came to
// replace. Later it is the one that took its place, but only if the menu is full. Null for a recipe that is already on
// the menu, as it keeps its own place.
const FoodData* MenuLayer::makingWayFor(int menu_id) const {
    const auto& menu = MenuData->mainMenuData;
    if (menu.contains(menu_id) || !menu.contains(purpose.change_menu.menu_id)) return nullptr;
    if (hasReplaced && MenuData->hasPlaceFor(menu_id)) return nullptr;
    return MenuData->findFood(purpose.change_menu.menu_id, purpose.change_menu.gird_id);
}

// The dish that leaves the menu for this recipe: another dish of the same recipe, or the one from makingWayFor().
const FoodData* MenuLayer::leavingFor(int menu_id) const {
    const auto own = MenuData->mainMenuData.find(menu_id);
    return own == MenuData->mainMenuData.end() ? makingWayFor(menu_id)
                                               : MenuData->findFood(menu_id, own->second.gird_id);
}

std::string MenuLayer::questionBefore(const FoodData& dish) const {
    const std::string name = MenuData->getFoodName(dish);
    if (purpose.friend_id) return Language->friend_.sure_sell_there(name);
    const FoodData* old = leavingFor(dish.menu_id);
    if (!old) return Language->menuui.sure_add_menu_name(name);
    return Language->menuui.sure_replace_menu_name(name, MenuData->getFoodName(*old)) + farewellTo(*old);
}

void MenuLayer::putOn(int menu_id, int gird_id) {
    const FoodData* dish = MenuData->findFood(menu_id, gird_id);
    if (!dish) return;
    if (const std::string spent = spentIngredients(*dish); !spent.empty())
        return MoveMessage->show(Language->menuui.material_overdue(spent));
    const Weak<MenuLayer> picker(this);
    if (purpose.parma) {
        return purpose.parma->addCallback(*dish, [picker] {
            if (picker) picker->removeFromParent();
        });
    }
    Alert->show(questionBefore(*dish), AlertModule::TYPE_YES_NO, [picker, menu_id, gird_id](bool yes) {
        const FoodData* chosen = MenuData->findFood(menu_id, gird_id);
        if (!yes || !picker || !chosen) return;
        picker->purpose.friend_id ? picker->onFriendOnsale(*chosen) : picker->sendPutOn(*chosen);
    });
}

void MenuLayer::sendPutOn(const FoodData& dish) {
    wire::CAddMainMenu request;
    *request.mutable_main_menu() = entryOf(dish.menu_id, dish.gird_id, MenuData->getOffer(dish).price);
    if (const FoodData* old = makingWayFor(dish.menu_id)) {
        *request.mutable_del_menu() = entryOf(old->menu_id, old->gird_id);
        replacing = dish.menu_id;
    }
    NetEngine->sendMessage(request);
}

void MenuLayer::takeOff(int menu_id, int gird_id) {
    const FoodData* dish = MenuData->findFood(menu_id, gird_id);
    if (!dish) return;
    const std::string name = MenuData->getFoodName(*dish);
    const std::string question = purpose.parma ? Language->leagueui.sure_take_off(name)
                                               : Language->menuui.sure_down_menu_nam(name) + farewellTo(*dish);
    ask(*this, question, [this, menu_id, gird_id] {
        if (purpose.parma) {
            if (const FoodData* dish = MenuData->findFood(menu_id, gird_id)) purpose.parma->removeCallback(*dish);
            return removeFromParent();
        }
        if (!MenuData->mainMenuData.contains(menu_id)) return;
        wire::CDelMainMenu request;
        *request.mutable_main_menu() = entryOf(menu_id, gird_id);
        NetEngine->sendMessage(request, false);
    });
}

void MenuLayer::onFriendOnsale(const FoodData& dish) {
    if (MenuData->findMenu(dish.menu_id)->consignor) return MoveMessage->show(Language->friend_.oneMenuBuyOne);
    const int hours = friendship::hoursOnSale(MenuData->getMenuScorePassScore(dish.menu_id, dish.score));
    const bool keeps = std::ranges::all_of(dish.materials, [hours](const auto& material) {
        return MenuData->isUseLimitMaterialTwelve(material.id, hours * secondsAnHour);
    });
    if (!keeps) return MoveMessage->show(Language->friend_.MenuTimeOut_JP(hours));
    if (FriendData->Home_MsgData) FriendData->Home_MsgData->addMenuScore = dish.score;
    wire::CAddFoodSale request;
    request.set_menu_id(dish.menu_id);
    request.set_gird_id(dish.gird_id);
    request.set_friend_id(purpose.friend_id);
    NetEngine->sendMessage(request);
    removeFromParent();
}
