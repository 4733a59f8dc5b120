#include "app/Friend/FriendSaleLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/RoleData.h"
#include "app/IconPath.h"
#include "app/Menu/MenuLayer.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/events/FriendEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/Countdown.h"
#include "app/public/ServerTime.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "error_message.pb.h"

using namespace engine;

namespace {

constexpr int giftIcon = 30;
constexpr double widestName = 290;

int gradeOf(const FoodSale& sale) { return std::max(1, MenuData->getMenuScorePassScore(sale.menu_id, sale.score)); }

// The stand under a dish has the colour of its rarity.
std::string standOf(int quality) { return formatText("UI/friendUI/FWHY_stand%d.png", std::clamp(quality, 1, 5)); }

const Offer offer(Ways::hostSale, opens<FriendSaleLayer>);

}  // namespace

FriendSaleLayer::FriendSaleLayer() : HostPopup("FriendUI/Node_friendsale") {
    onTap(uimap["Button_help"], [this] { showHelp(); });
    onTap(uimap["Image_itemaddMe"], [] { chooseDish(); });
    on(QvEvent::updateFriendSaleLayer, [this] { setLayerType(); });
    setLayerType();
}

void FriendSaleLayer::setLayerType() {
    const auto sale = FriendData->Home_MsgData ? FriendData->Home_MsgData->food_sale : std::nullopt;
    const MenuRow* recipe = sale ? ConfigData->st_menu.find(sale->menu_id) : nullptr;
    const bool others = recipe && sale->player_id != RoleData->player_info.player_id;
    uimap["Node_me"].setVisible(!others);
    uimap["Node_other"].setVisible(others);
    uimap["Image_itemaddMe"].setVisible(!recipe);
    uimap["Image_itemiconMe"].setVisible(recipe);
    for (const char* bar : {"Image_countdownMe", "Image_countdown"}) stopCountdown(timeOn(bar));
    if (!recipe) return showFree();
    others ? showOthers(*sale, *recipe) : showOwn(*sale, *recipe);
}

void FriendSaleLayer::showFree() {
    uimap.image("Image_itembgMe").load(standOf(1));
    uimap.image("Image_bonus1").load(IconPath->presentIcon(giftIcon));
    for (const char* row : {"Text_foodprofit_M", "Text_shopadd_M", "Text_bonus_M"}) uimap.text(row).setText("???");
    timeOn("Image_countdownMe").setText(ServerTime->secondToHHMMSS(0));
}

void FriendSaleLayer::showOwn(const FoodSale& sale, const MenuRow& recipe) {
    const int grade = gradeOf(sale);
    uimap.image("Image_itembgMe").load(standOf(recipe.menu_quality));
    uimap.image("Image_itemiconMe").load(IconPath->getMenuIcon(sale.menu_id));
    uimap.image("Image_bonus1").load(IconPath->getPropIcon(recipe.menu_chip_id));
    uimap.text("Text_foodprofit_M")
        .setText(std::to_string(recipes::incomeAtFriends(recipes::priceOf(recipe, grade), grade)));
    uimap.text("Text_shopadd_M").setText(std::to_string(FriendData->Home_MsgData->moods));
    uimap.text("Text_bonus_M").setText(std::to_string(recipes::chipsAtFriends(grade)));
    setDownTime("Image_countdownMe", sale.end_time);
}

void FriendSaleLayer::showOthers(const FoodSale& sale, const MenuRow& recipe) {
    uimap.image("Image_itembg").load(standOf(recipe.menu_quality));
    uimap.image("Image_itemicon").load(IconPath->getMenuIcon(sale.menu_id));
    uimap.image("Image_itemclass").load(IconPath->getMenuSetScoreImage(gradeOf(sale)));
    uimap.text("Text_name_M").setText(sale.name);
    uimap.text("Text_dish").setText(recipe.menu_name);
    for (const char* name : {"Text_name_M", "Text_dish"}) fitWidth(uimap.text(name), widestName);
    setDownTime("Image_countdown", sale.end_time);
}

// Lets the player choose a dish to sell. If he has to wait for his next sale, he is told so first.
void FriendSaleLayer::chooseDish() {
    const auto& host = FriendData->Home_MsgData;
    if (const int wait = host ? int{host->sale_wait} : 0) return ErrMessage->show(wire::SALE_TOMORROW + wait - 1);
    open<MenuLayer>(MenuLayer::Purpose{.friend_id = hostId()});
}

Label& FriendSaleLayer::timeOn(std::string_view bar) const { return QVutil->createMap(uimap[bar]).text("Text_time_M"); }

// Counts down to the end of a sale, and then frees the place. A sale that is already over stays until the next visit.
void FriendSaleLayer::setDownTime(std::string_view bar, std::int64_t end) {
    if (end <= ServerTime->getTime()) return timeOn(bar).setText(ServerTime->secondToHHMMSS(0));
    constexpr double lastSecond = 1;  // how long the countdown's zero stays visible
    showCountdown(timeOn(bar), end, [this] {
        after(lastSecond, [this] {
            if (FriendData->Home_MsgData) FriendData->Home_MsgData->food_sale.reset();
            setLayerType();
            QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
        });
    });
}

void FriendSaleLayer::showHelp() {
    Panel& help = *cover(QVutil->createSceneNode("FriendUI/Node_saletip"));
    onWayOut(help, [&help] { help.removeFromParent(); });
}
