#include "app/Friend/FriendLayer.h"

#include "app/DataCenter/DyHelper.h"
#include "app/Friend/FriendCell.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/ImageCheckBox.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/events/FriendEvents.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "engine/ui/Layout.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr double shade = 76, sheetHeight = 310, slideTime = 0.4, besideCard = 7;
constexpr Size cardSize{140, 160};
constexpr int friendsPage = 14;

const Offer offer(Ways::friends, opens<FriendLayer>);

}  // namespace

FriendLayer::FriendLayer(Tab first) : ScreenLayer(shade) {
    setFrosted(false);
    load("FriendUI/FriendUI");
    avoidCamera();
    slideIn();
    closesOn("Button_guanbi", backKey);
    bindFriendsPanel();
    bindAddPanel();
    bindRequestsPanel();
    bindBlacklistPanel();
    bindDeletePanel();
    makeTabs(first);

    addHelpButton(uimap["Node_inside"], FRIEND_HELP, uimap["Node_help"].position());

    on(QvEvent::updateFriendLayer, [this] { UpdateFriendLayer(); });
    on(QvEvent::checkFriendPoint, [this] { checkRedPoint(); });
    on(QvEvent::CheckRedPointChat, [this] {
        CellList::of(uimap["ScrollView_5"]).refresh();
        checkRedPoint();
    });
    on(QvEvent::removeFriendLayer, [this] { closelayer(); });
    whenEntered([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdHeldOff);
        SDKCenter->reportPage(friendsPage);
    });
    whenLeft([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        FriendData->On_FriendLayer_Index = closed;
    });
}

void FriendLayer::avoidCamera() {
    Node &tabs = uimap["Node_tabs"], &inside = uimap["Node_inside"];
    const double inwards = awayFromCamera(size(), inside.position().x);
    for (Node* part : {&tabs, &inside}) part->setPosition(part->position() + Vec2{inwards, 0});
    inside.setSize({inside.size().width - 2 * inwards, 0});
    Layouts::arrange(inside);
}

// ---- coming and going ----

void FriendLayer::slideIn() {
    Node& sheet = uimap["Node_bottom"];
    const Vec2 place = sheet.position();
    sheet.setPosition(place - Vec2{0, sheetHeight});
    sheet.run(sequence(eased(easeOut, moveTo(slideTime, place)), call([this] { state = standing; })));
}

void FriendLayer::dismiss() {
    if (state == standing) closelayer();
}

void FriendLayer::closelayer() {
    if (std::exchange(state, leaving) == leaving) return;
    Node& sheet = uimap["Node_bottom"];
    sheet.stopAllActions();
    const auto gone = [this] {
        if (FriendData->isVisiting()) QvEventCenter->DispichEvent(QvEvent::setUpBtnFriend);
        removeFromParent();
    };
    sheet.run(sequence(eased(easeIn, moveTo(slideTime, {sheet.position().x, -sheetHeight})), call(gone)));
}

// ---- tabs ----

void FriendLayer::makeTabs(Tab first) {
    std::vector<ImageCheckBoxModule::Entry> tabs;
    for (const std::string name : {"Image_friend", "Image_add", "Image_apply", "Image_blacklist"})
        tabs.push_back(ImageCheckBox->initOneNode(uimap["Node_tabs"], name + "2", name + "1"));
    const auto group = ImageCheckBox->initGroup(tabs, [this](int position) { selectTab(static_cast<Tab>(position)); });
    ImageCheckBox->setSelectIndex(group, first == deleteTab ? friendsTab : first);
    if (first == deleteTab) selectTab(first);
}

void FriendLayer::selectTab(Tab wanted) {
    FriendData->On_FriendLayer_Index = tab = wanted;
    for (const Tab each : {friendsTab, addTab, requestsTab, blacklistTab, deleteTab})
        panel(each).root->setVisible(each == tab);
    UpdateFriendLayer();
    CellList::of(uimap["ScrollView_5"]).jumpToStart();
}

void FriendLayer::UpdateFriendLayer() {
    UpdataFriendInfoView();
    const auto fill = [shown = tab](const LayoutMap& cell, const FriendInfo& who, int position) {
        FriendCell::init(cell, who, shown, position);
    };
    fillList(uimap["ScrollView_5"], FriendCell::layout, shownList(), fill,
             {.cell = cardSize, .margin = uimap["Node_inside"].position().x - besideCard});
    checkRedPoint();
}

// Updates the red dots. They are on the closed tabs, so the dot of the open tab is never seen.
void FriendLayer::checkRedPoint() {
    uimap["Image_friend_dot"].setVisible(FriendData->hasNewsOfFriends());
    uimap["Image_apply_dot"].setVisible(!FriendData->verify_list.empty());
}

const FriendDataModule::List& FriendLayer::shownList() const {
    if (tab == addTab) return FriendData->add_list;
    if (tab == requestsTab) return FriendData->verify_list;
    return tab == blacklistTab ? FriendData->black_list : FriendData->friend_list;
}

FriendDataModule::Ids FriendLayer::shownIds() const {
    FriendDataModule::Ids ids;
    for (const FriendInfo& player : shownList()) ids.push_back(player.player_id);
    return ids;
}
