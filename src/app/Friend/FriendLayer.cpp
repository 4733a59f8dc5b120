#include "app/Friend/FriendLayer.h"

#include <algorithm>

#include "app/DataCenter/DyHelper.h"
#include "app/Friend/FriendCell.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/ImageCheckBox.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/events/FriendEvents.h"
#include "app/public/HostScene.h"
#include "app/public/QvSound.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr double shade = 70;
constexpr double sheetWidth = 1200, notchRoom = 60;
constexpr double sheetHeight = 500, aboveEdge = 32, slideTime = 0.4;
constexpr Size cardSize{184, 268};
constexpr std::size_t cardsAcross = 6, cardsUnderTip = 2;
constexpr int friendsPage = 14;

double heightOf(const Node& sheet) { return (sheetHeight + sheet.size().height) * sheet.scale().y; }

const Offer offer(Ways::friends, opens<FriendLayer>);

}  // namespace

FriendLayer::FriendLayer(Tab first) : ScreenLayer(shade) {
    load("FriendUI/FriendUI");
    fitScreen();
    slideIn();
    closesOn("Button_guanbi", backKey);
    bindFriendsPanel();
    bindAddPanel();
    bindRequestsPanel();
    bindBlacklistPanel();
    bindDeletePanel();
    makeTabs(first);

    addHelpButton(uimap["Node_bottom"], FRIEND_HELP, uimap["Node_help"].position());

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
        if (QvSound) QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        if (FriendData) FriendData->On_FriendLayer_Index = closed;
    });
}

// ---- coming and going ----

// On wider screens the sheet grows with them; on taller ones it has a second row, and scrolls up and down.
void FriendLayer::fitScreen() {
    Node& sheet = uimap["Node_bottom"];
    sheet.setScale(std::clamp((size().width - notchRoom) / sheetWidth, 0.95, 1.2));
    if ((sheetHeight + cardSize.height) * sheet.scale().y + aboveEdge > size().height) return;
    rows = 2;
    sheet.setSize({0, cardSize.height});
    Layouts::arrange(sheet);
    uimap.image("Image_lining").load("UI/friendUI/HY_jiedao2.png");
    uimap.scroll("ScrollView_5").setDirection(ScrollView::Direction::vertical);
}

void FriendLayer::slideIn() {
    Node& sheet = uimap["Node_bottom"];
    const Vec2 place{size().width / 2, rows > 1 ? (size().height - heightOf(sheet)) / 2 + aboveEdge : aboveEdge};
    sheet.setPosition(place.x, -heightOf(sheet));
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
        HostScene* home = HostScene::of(MyApp->getCurrentView());
        if (home && FriendData->Own_MapAdorn) home->setUpBtnFriend(true);
        removeFromParent();
    };
    sheet.run(sequence(eased(easeIn, moveTo(slideTime, {size().width / 2, -heightOf(sheet)})), call(gone)));
}

// ---- tabs ----

void FriendLayer::makeTabs(Tab first) {
    std::vector<ImageCheckBoxModule::Entry> tabs;
    for (const std::string name : {"Image_friend", "Image_add", "Image_apply", "Image_blacklist"})
        tabs.push_back(ImageCheckBox->initOneNode(uimap["Node_bottom"], name + "2", name + "1"));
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
    fillGrid(uimap["ScrollView_5"], FriendCell::layout, shownList(), fill,
             {.cell = cardSize, .across = rows > 1 ? static_cast<int>(cardsAcross) : 1});
    const bool alone = tab == friendsTab && shownList().empty();
    uimap["Node_empty"].setVisible(alone);
    if (alone) uimap.image("Image_street").load(numbered("UI/friendUI/HY_linju", static_cast<int>(rows)) + ".png");
    const std::size_t besideTip = rows * cardsAcross - cardsUnderTip;
    const bool withTip = tab != deleteTab && shownList().size() <= besideTip && !alone;
    uimap["Node_tips"].setVisible(withTip);
    for (const Tab each : {friendsTab, addTab, requestsTab, blacklistTab})
        uimap[numbered("Text_tip", each)].setVisible(each == tab && !shownList().empty());
    uimap["Text_nobody"].setVisible(shownList().empty());
    checkRedPoint();
}

// They stand on the closed tabs, so that of the open one is never seen.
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
