#include "app/MainUI/MainScene.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/RoleData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/HotUpdater/UpdateFolders.h"
#include "app/MainUI/CTJianBaoLayer.h"
#include "app/MainUI/GukeVipTipLayer.h"
#include "app/MainUI/PersonHotHelp.h"
#include "app/MainUI/ResLevelUpLayer.h"
#include "app/MainUI/RestaurantCard.h"
#include "app/MainUI/RoleLevelUpLayer.h"
#include "app/MapTile/MainMapLayer.h"
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "app/events/FriendEvents.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/LeagueEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/public/Announcements.h"
#include "app/public/CTButtonTalk.h"
#include "app/public/CTGuideManage.h"
#include "app/public/FlyThrough.h"
#include "app/public/MapFrame.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/MainScreenTexts.h"
#include "engine/Platform.h"
#include "engine/animation/Armature.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr std::string_view homeGroups[] = {"Node_bottom_l", "Node_top_l", "Node_bottom_r", "Node_bottom_middle",
                                           "Node_top_r"};

// `barLeft`: how far the currency bar reaches to the left of its origin. `barWidth`: its width. `cardWidth`,
// `buttonsWidth`: the room for the player's card to its left and for the buttons to its right.
constexpr double barLeft = 333, barWidth = 655, cardWidth = 336, buttonsWidth = 312;
constexpr double longShelf = 880, shortShelf = 770;  // of the row's background, with the button for more and without
constexpr double tickerAway = 50;                    // above the upper edge, while it makes way for a ring
constexpr double newsSpeed = 90;                     // units a second
constexpr std::int64_t blockerZ = 1000;
constexpr double lookTime = 0.25;
// How many checks in a row have to find the main screen bare before a popup opens by itself. Fewer could fall between
// two steps of a lesson, or between two screens that follow one another.
constexpr int calmLooks = 3;

// A group of controls that can slide away, and which way.
struct Slide {
    std::string_view group;
    Vec2 way;
};
constexpr double settled = 3;  // seconds; a game that still runs then has survived what the scene shows at once
constexpr Slide slides[] = {{"Node_bottom_l", {0, -190}}, {"Node_top_l", {-430, 0}}, {"Node_top_r", {430, 0}}};
constexpr double slideTime = 0.3;

struct Dot {
    std::string_view image;
    bool (*waits)();
};
const Dot* dotOf(int kind) {
    static constexpr Dot dots[] = {
        {"Image_mission_tip", [] { return MissionData->checkRedPoint(); }},
        {"Image_menu_tip", [] { return MenuData->checkRedPoint(); }},
        {"Image_present_tip", [] { return DyPersent->checkRedPoint(); }},
        {"Image_activity_tip", [] { return DyActivity->checkRedPoint(); }},
        {"Image_market_tip", [] { return ShopData->marketRedPoint; }},
    };
    return kind >= MISSION_REDPOINT && kind <= MARKET_REDPOINT ? &dots[kind - 1] : nullptr;
}

void share() {
    if (platform.isPhone()) return SDKCenter->onSdkShare();
    MoveMessage->show(Language->mainui.share_on_phone);
}

}  // namespace

MainScene::MainScene()
    : View("MainScene"),
      uimap(QVutil->createSceneNode("MainUI/MainScene")),
      row(uimap),
      visitHud(uimap, [this] { endVisit(); }, Ways::friends) {
    addChild(make<MainMapLayer>());
    avoidNotches();
    placeCurrency();
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    CTButtonTalk->initTalkCell(uimap["FileNode_qipao"]);
    uimap["FileNode_announcement"].setVisible(false);  // until there is something to announce
    addChild(uimap.root);
    uimap.root->hideBehindShades();
    for (const auto group : homeGroups) MapFrame->add(uimap[group]);
    for (const char* part : {"Node_row", "Image_4"}) MapFrame->add(uimap[part]);  // the features, the news
    // The ticker shows and hides itself, so a ring only moves it off the screen.
    MapFrame->add(uimap["FileNode_announcement"], Vec2{size().width / 2, size().height + tickerAway});

    for (const char* unused :
         {"Button_camera", "Button_sign", "Image_guanggao_tip", "Image_note_tip", "Image_hongdian"})
        uimap[unused].setVisible(false);
    uimap["Button_gonggao_Jp"].setVisible(edition().hasNewsButton);
    bindControls();
    for (const Slide& slide : slides) {
        Node& group = uimap[slide.group];
        homes.push_back(group.position());
        group.setPosition(group.position() + slide.way);
    }
    showHud(true);
    row.slide(true);
    uimap["Node_row"].stopAllActions();
    RoleData->last_level = RoleData->player_info.level;
    refresh();
    showNews();
    listen();
    CTGuideManage->initGuideOnHomeScene(uimap, *this);
    Ways::ontoMainScreen.all(*this, uimap);
    whenEntered([] {
        QvSound->PlayBgmForMain();
        SDKCenter->inHomeScene();
    });
    after(settled, UpdateFolders::gameEntered);
}

// ---- controls ----

void MainScene::bindControls() {
    const std::pair<std::string_view, std::function<void()>> controls[] = {
        {"Button_run", [this] { TouchOpenChapter(); }},
        {"Button_manadge", [this] { ManageBtnTouchFunc(); }},
        {"Button_operate", [this] { OpenPetManage(); }},
        {"Button_employee", [this] { TouchOpenPetScene(); }},
        {"Button_menu", [this] { TouchOpenMenu(); }},
        {"Button_decorate", [this] { TouchOpenDecorate(); }},
        {"Button_arrange", [this] { TouchOpenAdorn(); }},
        {"Button_jingying", [this] { TouchOpenChapter(); }},
        {"Button_mission", [this] { TouchOpenMission(); }},
        {"Button_msls", Ways::league},
        {"Button_guanggao", Ways::adverts},
        {"Button_note", Ways::petNotes},
        {"Button_share", share},
        {"Button_pay", Ways::diamondShop},
        {"Button_activity", Ways::activities},
        {"Button_present", Ways::presents},
        {"Button_market", Ways::market},
        {"Image_headkuang", Ways::playerInformation},
        {"Button_friend", Ways::friends},
        {"Button_mail", Ways::mailbox},
        {"Button_chat", Ways::chat},
        {"Button_set", Ways::settings},
        {"Button_rank", Ways::ranking},
        {"Button_call", Ways::recruitment},
        {"Button_populartip", [] { ScreenLayer::open<PersonHotHelp>(); }},
        {"Button_down", [this] { showHud(false); }},
        {"Button_up", [this] { showHud(true); }},
    };
    for (const auto& [name, open] : controls) onTap(uimap[name], open);
    onTap(QVutil->createMap(uimap["Button_gonggao_Jp"])["Button_rank"], Ways::notice);
}

void MainScene::ManageBtnTouchFunc() {
    const bool wasOut = row.isOut();
    CTTileData->closeRing();
    row.slide(!wasOut);
    showHud(true);
}

void MainScene::TouchOpenAdorn(int adorn_id) { Ways::arranging(adorn_id); }
void MainScene::TouchOpenChapter() { Ways::chapters(); }
void MainScene::TouchOpenDecorate() { Ways::furnitureShop(); }
void MainScene::TouchOpenMenu(int menu_id) { Ways::recipeBook(menu_id); }
void MainScene::TouchOpenMission() { Ways::missions(); }
void MainScene::TouchOpenPetScene() { Ways::petCollection(); }
void MainScene::OpenPetManage(int tab) { Ways::management(tab); }

void MainScene::setDisTouchLayer(bool on) {
    if (!on) {
        if (blocker) blocker->removeFromParent();
        blocker = nullptr;
    } else if (!blocker) {
        blocker = make<Widget>();
        blocker->setSize(size());
        blocker->setTouchEnabled(true);
        addChild(blocker, blockerZ);
    }
}

// ---- what shows ----

void MainScene::avoidNotches() {
    const Vec2 inwards{columnsInwards(size()), 0};
    for (const char* left : {"Node_top_l", "Node_bottom_l", "Node_top_friendl", "Node_bottomleft_friend"})
        uimap[left].setPosition(uimap[left].position() + inwards);
    for (const char* right : {"Node_top_r", "Node_bottom_r", "Node_top_friendr", "Node_right_friend"})
        uimap[right].setPosition(uimap[right].position() - inwards);
}

// The currency bar belongs to the left group of controls, which has moved inwards as far as the right one.
void MainScene::placeCurrency() {
    const double free = size().width - cardWidth - buttonsWidth - 2 * columnsInwards(size());
    const double scale = std::min(1.0, free / barWidth);
    Node& bar = uimap["FileNode_currency"];
    bar.setScale(scale);
    bar.setPosition(cardWidth + (free - barWidth * scale) / 2 + barLeft * scale, bar.position().y);
}

// Shows the controls around the restaurant, or slides them away. The buttons that do this appear only while the row of
// features is hidden.
void MainScene::showHud(bool shown) {
    for (std::size_t i = 0; i < homes.size(); ++i) {
        Node& group = uimap[slides[i].group];
        group.stopAllActions();
        if (shown) {
            group.setVisible(true);
            group.run(eased(easeOut, moveTo(slideTime, homes[i])));
        } else {
            group.run(sequence(eased(easeIn, moveTo(slideTime, homes[i] + slides[i].way)), hide()));
        }
    }
    const bool free = !row.isOut();
    uimap["Button_down"].setVisible(free && shown);
    uimap["Button_up"].setVisible(free && !shown);
}

// Runs a line of news about the restaurant along the lower edge, and then the next one.
void MainScene::showNews() {
    const auto& player = RoleData->player_info;
    const auto* level = ConfigData->st_res_lv.find(player.ct_level);
    const auto& texts = Language->mainui;
    const std::string lines[] = {
        level && player.ct_level < Max_CT_Level
            ? texts.news_level(player.ct_level,
                               QVutil->getNumString(std::max<std::int64_t>(0, level->res_exp - player.ct_exp)))
            : texts.news_top_level,
        texts.news_popularity(player.Hot_num),
        texts.news_rating(QVutil->getNumString(player.rating)),
    };
    Label& text = uimap.text("Text_2");
    text.setText(lines[static_cast<std::size_t>(nextNews++) % std::size(lines)]);
    const double room = uimap["Image_4"].size().width, half = text.size().width / 2, y = text.position().y;
    text.setPosition(room + half, y);
    text.run(sequence(moveTo((room + 2 * half) / newsSpeed, {-half, y}), call([this] { showNews(); })));
}

void MainScene::refresh() {
    RoleLevelUpLayer::check();
    const bool more = RoleData->player_info.hasFinishedGuide();
    uimap["Button_more"].setVisible(more);
    uimap["bottom"].setSize({more ? longShelf : shortShelf, uimap["bottom"].size().height});
    refreshCard();
    refreshMail();
    for (int kind = MISSION_REDPOINT; kind <= MARKET_REDPOINT; ++kind) refreshDot(kind);
    uimap["Image_friend_tip"].setVisible(FriendData->checkHomeSceneRedPoint());
}

void MainScene::refreshCard() { RestaurantCard::own().show(uimap, RestaurantCard::home); }

void MainScene::refreshMail() {
    const int unread = MailData->checkRedPointNum();
    uimap["Image_mail"].setVisible(unread > 0);
    uimap.text("mail_num").setText(unread > 99 ? "99+" : std::to_string(unread));
}

void MainScene::refreshDot(int kind) {
    if (const Dot* dot = dotOf(kind)) uimap[dot->image].setVisible(dot->waits());
}

void MainScene::showEffect(std::string_view armature) { uimap.get<Armature>(armature).play(0, Armature::Run::Once); }

void MainScene::listen() {
    on(QvEvent::UpdataHomeButtonState, [this] { refresh(); });
    on(QvEvent::updatePlayer, [this] {
        RoleLevelUpLayer::check();
        refreshCard();
        refreshMail();
    });
    on(QvEvent::updataExpTx, [this](const ExpGain& gain) {
        if (gain.add_player_exp) showEffect("ArmatureNode_playExp");
        if (gain.add_res_exp) showEffect("ArmatureNode_resExp");
        refreshCard();
    });
    on(QvEvent::updatePersonHot, [this] { refreshCard(); });
    on(QvEvent::UpdateMianSceneRedPoint, [this](int kind) { refreshDot(kind); });
    on(QvEvent::updateHomeFriendRedPoint, [this] {
        uimap["Image_friend_tip"].setVisible(FriendData->checkHomeSceneRedPoint());
        visitHud.refreshFriendship();
    });
    on(QvEvent::addChatRedPoint, [this](bool seen) { uimap["Image_hongdian"].setVisible(!seen); });
    for (const auto& event : {QvEvent::UpdateHomeSelfDan, QvEvent::GetSelfDan})
        on(event, [this](int) { refreshCard(); });
    on(QvEvent::MapEnterFinish, [this] {
        if (!std::exchange(mapSeen, true)) CTGuideManage->checkGuide(true);
    });
    on(QvEvent::addJianBaoLayer, CTJianBaoLayer::announce);
    on(QvEvent::OpenBusiness, [] { Announcements->drop(Announcements->businessReport); });  // now outdated
    on(QvEvent::addGukeVipLayer, GukeVipTipLayer::announce);
    every(lookTime, [this] { announceNext(); });
    on(QvEvent::ResLevelUp, [this](int level) { celebrate(level); });
    on(QvEvent::makeWayForEditing, [this](bool begins) { uimap.root->setVisible(!begins); });
    on(QvEvent::pauseEventListener, [] { TileMapListener->pauseEventListener(); });
    on(QvEvent::resumeEventListener, [] { TileMapListener->resumeEventListener(); });
    on(QvEvent::CheckGuideOnHome, [] { CTGuideManage->checkGuide(); });
    on(QvEvent::setUpBtnFriend, [this] { visitHud.restoreButtons(); });
    on(QvEvent::setFriendHomeView, [this](bool visiting) { showVisit(visiting); });
}

// ---- what comes up by itself ----

bool MainScene::isBare() const {
    const auto isOpen = [](const Ref<Node>& node) { return node->isVisible() && node->swallowsAt({1, 1}); };
    const auto holdsOpen = [&](const Ref<Node>& node) {
        return isOpen(node) || std::ranges::any_of(node->children(), isOpen);
    };
    const auto isOpenRing = [](const auto& ring) { return ring && ring->isVisible(); };
    return mapSeen && uimap.root->isVisible() && !FriendData->isVisiting() && !isOpenRing(CTTileData->CircleNode) &&
           !isOpenRing(CTTileData->CirclePerson) &&
           std::ranges::none_of(Loop::current()->scene()->children(), holdsOpen);
}

void MainScene::announceNext() {
    if (!isBare()) {
        bareLooks = 0;
        hintGiven = false;
        return;
    }
    if (++bareLooks < calmLooks || Loop::current()->dispatcher.isTouched() || newsFlies()) return;
    if (CTAdornData->roomWaits) return CTAdornData->letRoomGrow();
    if (Announcements->showNext()) {
        bareLooks = 0;  // the player may have closed it by the next check
    } else if (!std::exchange(hintGiven, true)) {
        CTGuideManage->checkRuanGuide();
    }
}

// Celebrates the restaurant's new level, except while the tutorial explains what the second level brings.
void MainScene::celebrate(int level) {
    refresh();
    const int guide = RoleData->player_info.guide;
    if (level > 1 && guide > CTGuideManageModule::UpLevel_Guide && guide < CTGuideManageModule::TwoLevel_Guide) return;
    ResLevelUpLayer::announce(level);
}

// ---- visits ----

void MainScene::showVisit(bool visiting) {
    // Otherwise the controls that the ring hides would come back later, among those for the visit.
    CTTileData->closeRing();
    for (const auto group : homeGroups) {
        uimap[group].stopAllActions();
        uimap[group].setVisible(!visiting);
    }
    QvEventCenter->DispichEvent(QvEvent::UpdataSystemCell);
    visitHud.show(visiting);
    if (!visiting) showHud(true);
}

void MainScene::endVisit() {
    FriendData->endVisit();
    showVisit(false);
}
