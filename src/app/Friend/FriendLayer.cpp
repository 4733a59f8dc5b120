#include "app/Friend/FriendLayer.h"

#include <algorithm>
#include <cmath>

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
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

using namespace engine;
using enum FriendDataModule::Tab;

namespace {

constexpr double shade = 70;
constexpr double sheetWidth = 1200, besideSheet = 30, closeFromRim = 8;
constexpr double sheetHeight = 500, aboveEdge = 32, slideTime = 0.4;
constexpr Size cardSize{184, 268};
constexpr int cardsAcross = 6, cardsUnderTip = 2, largeCards = 4;
constexpr double fieldWidth = 1140, fieldHeight = 276, largestCards = 1.6;
constexpr double guideWidth = 170, guideColumn = 240, largestGuide = 1.25;
constexpr double longestLine = 330, highestText = 116, tailWidth = 20, tailHeight = 22;
constexpr double clearance = 14;  // on both sides of the guide and her bubble
constexpr Size bubbleRim{44, 42};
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
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        FriendData->On_FriendLayer_Index = closed;
    });
}

// ---- coming and going ----

// On wider screens the sheet grows with them; on taller ones it has a second row, and scrolls up and down.
void FriendLayer::fitScreen() {
    Node& sheet = uimap["Node_bottom"];
    const double beside = std::max(besideSheet, awayFromCamera(size(), closeFromRim));
    sheet.setScale(std::clamp((size().width - 2 * beside) / sheetWidth, 0.95, 1.2));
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
        if (FriendData->Own_MapAdorn) QvEventCenter->DispichEvent(QvEvent::setUpBtnFriend);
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
    uimap["ScrollView_5"].setSize({fieldWidth, fieldHeight + uimap["Node_bottom"].size().height});
    fillGrid(uimap["ScrollView_5"], FriendCell::layout, shownList(), fill,
             withTip ? besideGuide(cards) : ListShape{.cell = cardSize, .across = rows > 1 ? cardsAcross : 1});
    uimap["Node_empty"].setVisible(alone);
    if (alone) uimap.image("Image_street").load(numbered("UI/friendUI/HY_linju", rows) + ".png");
    uimap["Node_tips"].setVisible(withTip);
    uimap["Node_garland"].setVisible(withTip && rows > 1 && cards > 1 && cards <= largeCards);
    checkRedPoint();
}

// Few cards share the field with the guide. Where it has two rows, they grow into it and stand on the floor.
ListShape FriendLayer::besideGuide(int cards) {
    const bool large = rows > 1 && cards <= largeCards, mixed = cards > 8;  // she stands below the end of the first row
    const int across = rows == 1 || large ? cards : mixed ? cardsAcross : (cards + 1) / 2;
    const double most = large && cards > 0 ? (fieldWidth - guideColumn) / (cards * cardSize.width) : 1;
    const double scale = std::min(most, largestCards);
    const double taken = mixed ? (cards - cardsAcross) * cardSize.width : across * cardSize.width * scale;

    const double room = fieldWidth - taken;
    const bool above = rows > 1 && !mixed;
    const double growth = above ? std::clamp(room / guideColumn, 1.0, largestGuide) : 1;
    const double width = speak(room / growth, above) * growth;
    uimap["Node_tips"].setScale(growth);
    uimap["Node_tips"].setPosition((fieldWidth - room + width) / 2, uimap["Node_tips"].position().y);

    if (rows == 1) return {.cell = cardSize, .across = 1};
    const Size cell{cardSize.width * scale, cardSize.height * scale};
    const double height = large ? cell.height : uimap["ScrollView_5"].size().height;
    uimap["ScrollView_5"].setSize({mixed ? fieldWidth : taken, height});
    uimap["Node_garland"].setPosition((taken - fieldWidth) / 2, uimap["Node_garland"].position().y);  // above them
    return {.cell = cell, .across = std::max(across, 1), .scale = scale};
}

// The guide's bubble stands beside her or above her head. Says how wide both are.
double FriendLayer::speak(double room, bool above) {
    const std::string wanted = shownList().empty() ? "Text_nobody" : numbered("Text_tip", tab);
    for (const auto& child : uimap["Node_tips"].children())
        if (auto* text = dynamic_cast<Text*>(child.get())) text->setVisible(text->name() == wanted);

    Label& words = uimap.text(wanted);
    const double widest =
        std::min(longestLine, room - 2 * clearance - bubbleRim.width - (above ? 0 : guideWidth + tailWidth));
    words.change([](TextStyle& style) { style.area = {}; });
    const double whole = words.size().width, lines = std::ceil(whole / widest);
    if (lines > 1) {  // of much the same length
        const double width = std::min(widest, whole / lines + 2 * words.style().size);
        words.change([&](TextStyle& style) { style.area = {width, highestText}; });
        fitText(words);
        words.change([](TextStyle& style) { style.area.height = 0; });
    }

    const Size body{words.size().width + bubbleRim.width, words.size().height + bubbleRim.height};
    Node& bubble = uimap[above ? "Image_above" : "Image_beside"];
    uimap["Image_above"].setVisible(above);
    uimap["Image_beside"].setVisible(!above);
    bubble.setSize(above ? Size{body.width, body.height + tailHeight} : Size{body.width + tailWidth, body.height});
    words.setPosition(bubble.position() +
                      Vec2{-bubble.size().width + body.width / 2, bubble.size().height - body.height / 2});
    return std::max(guideWidth, bubble.size().width - bubble.position().x);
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
