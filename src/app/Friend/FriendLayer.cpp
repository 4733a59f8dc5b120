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
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr double shade = 70;
constexpr double sheetWidth = 1200, notchRoom = 60;
constexpr double sheetHeight = 500, aboveEdge = 32, slideTime = 0.4;
constexpr Size cardSize{184, 268};
constexpr int cardsAcross = 6, cardsUnderTip = 2;
constexpr double fieldWidth = 1140, largestCards = 1.7;
constexpr double guideWidth = 180, leastBubble = 190, widestBubble = 400,
                 bubbleRim = 70;  // she stands beside few cards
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
    const int cards = static_cast<int>(shownList().size());
    const bool alone = tab == friendsTab && cards == 0;
    const bool withTip = cards <= rows * cardsAcross - cardsUnderTip && !alone;
    uimap["ScrollView_5"].setSize({fieldWidth, uimap["ScrollView_5"].size().height});
    fillGrid(uimap["ScrollView_5"], FriendCell::layout, shownList(), fill,
             withTip ? besideGuide(cards) : ListShape{.cell = cardSize, .across = rows > 1 ? cardsAcross : 1});
    uimap["Node_empty"].setVisible(alone);
    if (alone) uimap.image("Image_street").load(numbered("UI/friendUI/HY_linju", rows) + ".png");
    uimap["Node_tips"].setVisible(withTip);
    for (const Tab each : {friendsTab, addTab, requestsTab, blacklistTab, deleteTab})
        uimap[numbered("Text_tip", each)].setVisible(each == tab && cards > 0);
    uimap["Text_nobody"].setVisible(cards == 0);
    checkRedPoint();
}

// Few cards share the field with the guide. Where it has two rows, both grow into it.
ListShape FriendLayer::besideGuide(int cards) {
    const double height = uimap["ScrollView_5"].size().height;
    const bool large = rows > 1 && cards <= 3, mixed = cards > 8;  // she stands below the end of the first row
    const int across = rows == 1 || large ? cards : mixed ? cardsAcross : (cards + 1) / 2;
    const double most = large && cards > 0 ? (fieldWidth - guideWidth - leastBubble) / (cards * cardSize.width) : 1;
    const double scale = std::clamp(most, 1.0, largestCards);
    const double taken = mixed ? (cards - cardsAcross) * cardSize.width : across * cardSize.width * scale;

    Node& guide = uimap["Node_tips"];
    const double room = fieldWidth - taken;
    const double growth = rows == 1 || mixed ? 1 : std::clamp(room / (guideWidth + leastBubble), 1.0, largestCards);
    const double bubble = std::clamp(room / growth - guideWidth, leastBubble, widestBubble);
    guide.setScale(growth);
    guide.setPosition((fieldWidth - room + (guideWidth + bubble) * growth) / 2, guide.position().y);
    uimap["Image_bubble"].setSize({bubble, uimap["Image_bubble"].size().height});
    for (const auto& child : guide.children()) {
        auto* text = dynamic_cast<Text*>(child.get());
        if (!text) continue;
        text->change([&](TextStyle& style) { style.area.width = bubble - bubbleRim; });
        fitText(*text);
    }

    if (rows == 1) return {.cell = cardSize, .across = 1};
    uimap["ScrollView_5"].setSize({mixed ? fieldWidth : taken, height});
    const Size cell{cardSize.width * scale, cardSize.height * scale};
    return {
        .cell = cell, .margin = large ? (height - cell.height) / 2 : 0, .across = std::max(across, 1), .scale = scale};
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
