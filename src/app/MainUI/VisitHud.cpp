#include "app/MainUI/VisitHud.h"

#include <string>
#include <string_view>

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/Friend/FriendActions.h"
#include "app/IconPath.h"
#include "app/MainUI/RestaurantCard.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/public/WayOut.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr std::string_view groups[] = {"Node_top_friendl", "Node_top_friendr", "Node_bottom_friend",
                                       "Node_right_friend", "Node_bottomleft_friend"};

// Returns a widget of one group. A search of the whole layout would find the home screen's widget of the same name.
Node& in(const LayoutMap& map, std::string_view group, std::string_view name) {
    return QVutil->createMap(map[group])[name];
}

void showToggle(Node& row, bool shown) {
    const LayoutMap map = QVutil->createMap(row);
    for (const char* box : {"CheckBox_word", "CheckBox_show"}) map.get<CheckBox>(box).setSelected(!shown);
}

}  // namespace

VisitHud::VisitHud(const LayoutMap& map, std::function<void()> goHome, std::function<void()> showFriends) : map(map) {
    onTap(in(map, "Node_top_friendr", "Button_del"), Ways::hostDeletion);
    onTap(in(map, "Node_top_friendr", "Button_chat"), Ways::hostChat);
    onTap(in(map, "Node_top_friendr", "Button_friendgold"), Ways::hostFriendPoint);
    onWayOut(map["Button_visit"], std::move(goHome));
    Node& up = in(map, "Node_bottom_friend", "Button_up");
    onTap(up, [&up, showFriends = std::move(showFriends)] {
        up.setVisible(false);
        showFriends();
    });
    onTap(map["sButton_sale"], Ways::hostSale);
    onTap(map["sButton_give"], Ways::hostGift);
    bindToggles();
    show(false);
}

void VisitHud::bindToggles() {
    const auto bind = [this](std::string_view row, bool& state, auto apply) {
        onTap(map[row], [&row = map[row], &state, apply] {
            state = !state;
            showToggle(row, state);
            apply(state);
        });
    };
    bind("Image_showwall", CTWallData->Down_Wall_See, [](bool on) { CTWallData->SetDownWallLook(on); });
    bind("Image_showenvironment", CTTileData->Hj_Look_Key,
         [](bool on) { CTTileData->ShowNatureFor(Nature::environment, on); });
    bind("Image_showcomfort", CTTileData->Ss_Look_Key, [](bool on) { CTTileData->ShowNatureFor(Nature::comfort, on); });
}

void VisitHud::show(bool visible) {
    for (const auto group : groups) map[group].setVisible(visible);
    if (visible) refresh();
}

void VisitHud::restoreButtons() { in(map, "Node_bottom_friend", "Button_up").setVisible(true); }

void VisitHud::refreshFriendship() {
    if (!FriendData->On_FriendData) return;
    const FriendInfo* host = FriendData->getFriendData(FriendData->On_FriendData->player_id);
    for (const char* button : {"Button_del", "Button_chat", "Button_friendgold"})
        in(map, "Node_top_friendr", button).setVisible(host);
    for (const auto& part : map["Node_bottomleft_friend"].children()) part->setVisible(host);
    if (host) showFriendPoint(map.button("Button_friendgold"), *host);
}

void VisitHud::refresh() {
    if (!FriendData->On_FriendData || !FriendData->Home_MsgData) return;
    const FriendInfo& host = *FriendData->On_FriendData;
    const auto& restaurant = *FriendData->Home_MsgData;
    RestaurantCard::of(host, restaurant).show(map, RestaurantCard::visit);
    // The portrait of the player whose dish is on sale here, or else of the host.
    const int face = restaurant.food_sale ? restaurant.food_sale->icon : host.icon;
    map.image("sImage_saleman").load(IconPath->PetHeadIcon(face));
    refreshFriendship();
    showToggle(map["Image_showwall"], CTWallData->Down_Wall_See);
    showToggle(map["Image_showenvironment"], CTTileData->Hj_Look_Key);
    showToggle(map["Image_showcomfort"], CTTileData->Ss_Look_Key);
}
