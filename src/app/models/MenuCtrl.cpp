#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RecipeEvents.h"
#include "app/events/StaffEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/RecipeTexts.h"
#include "error_message.pb.h"
#include "menu.pb.h"

namespace {

// Numbers of the reports to the platform.
enum Report { dishOnSale = 122, recipeLearned = 132, recipeLevel = 135 };

std::string levelOf(int menu_id) { return std::to_string(MenuData->getMenuLevelScore(menu_id) + 1); }

// Returns whether the server did what it was asked for. If not, tells the player why.
template <class Reply>
bool succeeded(const Reply& reply) {
    if (reply.ret() == wire::SUCCESS) return true;
    ErrMessage->show(reply.ret());
    return false;
}

void onAllMenu(const wire::SGetAllMenu& msg) {
    for (const auto& recipe : msg.menu_datas()) MenuData->addUnlockMenuData(recipe);
    for (const auto& stock : msg.material_datas()) MenuData->addMaterialData(stock);
    MenuData->clearNewUnlockMenuData();  // what the player already had isn't new
}

// Tells the player about new prices: of a dish that has changed, or of all when the guests of a new chapter have other
// purses.
void tellNewPrices(const std::map<int, MainMenu>& before) {
    std::vector<MainMenu> repriced;
    for (const auto& [menu_id, entry] : MenuData->mainMenuData) {
        const auto old = before.find(menu_id);
        if (old != before.end() && old->second.sale_gold != entry.sale_gold) repriced.push_back(entry);
    }
    if (repriced.size() > 1) return MoveMessage->show(Language->menuui.new_prices);
    for (const auto& [menu_id, gird_id, price] : repriced) {
        if (const FoodData* dish = MenuData->findFood(menu_id, gird_id))
            MoveMessage->show(Language->menuui.new_price(MenuData->getFoodName(*dish), price));
    }
}

// Shows the new menu to the guests and the player at once.
void showMenu() {
    GuestData->takeOrders();
    PetManagerData->refreshTab(ManageTab::menu);
}

void onAllMainMenu(const wire::SGetAllMainMenu& msg) {
    const auto before = std::exchange(MenuData->mainMenuData, {});
    for (const auto& entry : msg.main_menus()) MenuData->addMainMenuData(entry);
    if (NetEngine->answeredRequest<wire::CGetAllMainMenu>()) return;
    tellNewPrices(before);
    showMenu();
}

void onUnlockMenu(const wire::SUnlockMenu& msg) {
    MenuData->addUnlockMenuData(msg.menu_data());
    QvEventCenter->DispichEvent(QvEvent::updateMenuCallBack);
    SDKCenter->setEventInfo({{"recipeid", std::to_string(msg.menu_data().menu_id())}}, recipeLearned);
}

void onUnlockGird(const wire::SUnlockGird& msg) {
    MenuData->addUnlockMenuData(msg.menu_data());
    QvEventCenter->DispichEvent(QvEvent::produceMenuGridCallBack);
    QvEventCenter->DispichEvent(QvEvent::updateMenuGirdCallBack);
}

void onDeveloped(const wire::SDevelopmentMenu& msg) {
    const wire::FoodData& dish = msg.food_data();
    ++RoleData->player_info.make_food_num;
    MenuData->addGridMenuData(dish);
    MenuData->changeMenuMaxScore(dish.menu_id(), dish.score());
    for (const auto& event : {QvEvent::menuGridCallBack, QvEvent::updateMenuGirdCallBack})
        QvEventCenter->DispichEvent(event, {dish.menu_id(), dish.gird_id()});
    MoveMessage->show(Language->menuui.menu_produce_success);
}

void onAddMainMenu(const wire::SAddMainMenu& msg) {
    if (msg.del_menu().menu_id() > 0) MenuData->removeMainMenuData(msg.del_menu());
    const wire::MainMenu& added = msg.main_menu();
    MenuData->addMainMenuData(added);
    SDKCenter->setEventInfo({{"recipeID", std::to_string(added.menu_id())},
                             {"recipelevel", levelOf(added.menu_id())},
                             {"price", std::to_string(added.sale_gold())}},
                            dishOnSale);
    showMenu();
    QvEventCenter->DispichEvent(QvEvent::updateMenuLayerGridUI);
}

void onDelMainMenu(const wire::SDelMainMenu& msg) {
    for (const auto& entry : msg.main_menu()) MenuData->removeMainMenuData(entry);
    showMenu();
    QvEventCenter->DispichEvent(QvEvent::updateMenuLayerGridUI);
}

void onMainMenuSale(const wire::SSetMainMenuSale& msg) {
    if (!succeeded(msg)) return PetManagerData->refreshTab(ManageTab::menu);  // which still shows the refused price
    MenuData->addMainMenuData(msg.main_menu());
    GuestData->takeOrders();
}

void onMenuLevel(const wire::SChangeMenuLevel& msg) {
    const int menu_id = msg.menu_datas().menu_id();
    if (!ConfigData->st_menu.find(menu_id)) return;
    MenuData->addUnlockMenuData(msg.menu_datas());
    QvEventCenter->DispichEvent(QvEvent::updateMenuDetailLvelGird, menu_id);
    QvEventCenter->DispichEvent(QvEvent::updateMenuLvel, menu_id);
    QvEventCenter->DispichEvent(QvEvent::UpdateMianSceneRedPoint, MENU_REDPOINT);  // a recipe may come as a gift
    SDKCenter->setEventInfo({{"recipeid", std::to_string(menu_id)}, {"recipelevel", levelOf(menu_id)}}, recipeLevel);
}

// Handles the messages about recipes, ingredients and the restaurant's menu.
struct MenuCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<MenuCtrl>);

}  // namespace

void MenuCtrl::init() {
    on<wire::SGetAllMenu>(onAllMenu);
    on<wire::SGetAllMainMenu>(onAllMainMenu);
    onSuccess<wire::SUnlockMenu>(onUnlockMenu);
    onSuccess<wire::SUnlockGird>(onUnlockGird);
    onSuccess<wire::SDevelopmentMenu>(onDeveloped);
    onSuccess<wire::SAddMainMenu>(onAddMainMenu);
    onSuccess<wire::SDelMainMenu>(onDelMainMenu);
    on<wire::SSetMainMenuSale>(onMainMenuSale);
    on<wire::SChangeMenuLevel>(onMenuLevel);
    onSuccess<wire::SUseChipByLevel>([](const auto&) {});
    on<wire::SAddMaterial>([](const auto& msg) { MenuData->addMaterialData(msg.material_data()); });
    onSuccess<wire::SChangeFoodName>(
        [](const auto& msg) { MenuData->changeMenuName(msg.menu_id(), msg.gird_id(), msg.name()); });
    on<wire::SChangeMenuExp>([](const auto& msg) {
        MenuData->changeMenuExp(msg.menu_id(), msg.exp());
        QvEventCenter->DispichEvent(QvEvent::updateMenuDetailLvelGird, msg.menu_id());
    });
}
