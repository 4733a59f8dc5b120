#include <algorithm>

#include "../Business.h"
#include "../Sample.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/CTXunLu/CTSearchCenter.h"
#include "app/CTXunLu/CTSearchPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/JapanUI/HelpLayer.h"
#include "app/MainUI/MainScene.h"
#include "app/MainUI/PersonHotHelp.h"
#include "app/MainUI/ResLevelUpLayer.h"
#include "app/MapTile/LoadingLayer.h"
#include "app/MapTile/MainMapLayer.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ChatEvents.h"
#include "app/events/MainScreenEvents.h"
#include "engine/scene/Loop.h"

namespace {

MainScene& mainScene() { return dynamic_cast<MainScene&>(*MyApp->enterScene("MainScene")); }

void letPass(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.1) engine::Loop::current()->step(0.1);
}

// Shows everything that can hang over a guest's head.
void showOverheads() {
    std::vector<engine::Ref<Overhead>> heads;
    for (const auto& [group_id, team] : CTSearchCenter->teams()) {
        for (const Customer& guest : team.members) {
            if (!guest.sitter) continue;
            guest.sitter->hideQpUI();
            heads.push_back(Overhead::over(*guest.sitter));
        }
    }
    std::ranges::sort(heads, {}, [](const auto& head) { return head->position().x; });
    heads.at(0)->showBubble(GuestBubble::comfortGood);
    heads.at(2)->showEarnings(20, 300, 1250);
    heads.at(4)->showBubble(GuestBubble::story);
    heads.back()->showBubble(GuestBubble::tooExpensive);
    heads.at(5)->showVipSign();
    const auto& hindmost = *std::ranges::max_element(heads, {}, [](const auto& head) { return head->position().y; });
    hindmost->showComment(GuestData->GukeTalkData.begin()->second.talkData.back().comment);
}

const Screens mainUI{
    {"MainScene/guests",
     [] {
         inBusiness(30);
         engine::Loop::current()->scene()->after(0.35, showOverheads);
     }},
    {"MainScene", [] { inBusiness(32); }},
    {"MainScene/staff",
     [] {
         inBusiness(3);
         StaffSlot& slot = PetManagerData->PetTeam.front();
         slot.talkData.push_back(
             {"11:45", ConfigData->st_pet_dialogue.find(slot.pet_data->pet_id, 1, 1).front().comment, 1});
         auto& fingers = engine::Loop::current()->dispatcher;
         fingers.fingerDown(0, CTSearchPath->staffFigures().front()->toWorld(engine::Vec2{0, 40}));
         fingers.fingerUp(0);
     }},
    {"MainMapLayer", [] { engine::Loop::current()->scene()->addChild(engine::make<MainMapLayer>()); }},
    {"MainScene/news",
     [] {
         for (int id = 1; id <= 5; ++id) MailData->addNewMail({.mail_id = id});
         DyActivity->residentPayCharge = 300;
         inBusiness(32);
         Define->ButtonTalkData.add(TalkQueues::customerDelighted);
         QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
         QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, false);
     }},
    {"MainScene/garden",
     [] {
         RoleData->player_info.ct_level = 5;
         furnish(1020101, 1020501,
                 {{1020801, 0, 0, 4, 8},
                  {1020403, 1, 1, 1, 8},
                  {1020301, 8, 1, 1, 8},
                  {1020204, 5, 4, 1, 8},
                  {1020201, 1, 9, 2, 8},
                  {1020201, 2, 6, 3, 8},
                  {1020201, 9, 9, 4, 8},
                  {1020702, 6, 9, 3, 8},
                  {1020701, 3, 10, 2, 8},
                  {1020601, 3, 0, 2, 8},
                  {1020602, 6, 0, 2, 8},
                  {1020601, 10, 0, 2, 8},
                  {1020602, 0, 4, 1, 8},
                  {1020601, 0, 8, 1, 8}});
         inBusiness(32);
     }},
    {"MainScene/fountain",
     [] {
         RoleData->player_info.ct_level = 5;
         furnish(1010101, 1010501,
                 {{1010801, 0, 0, 4, 8},
                  {1010712, 3, 3, 1, 1},
                  {1010402, 1, 1, 1, 8},
                  {1010301, 7, 1, 1, 8},
                  {1010201, 1, 9, 2, 8},
                  {1010202, 4, 9, 2, 8},
                  {1010703, 10, 1, 1, 8},
                  {1010601, 4, 0, 2, 8},
                  {1010601, 7, 0, 2, 8},
                  {1010601, 0, 4, 1, 8},
                  {1010601, 0, 7, 1, 8},
                  {1010201, 9, 8, 1, 8}});
         inBusiness(32);
     }},
    // Guests on either side of tables of every size.
    {"MainScene/tables",
     [] {
         furnish(1010101, 1010501,
                 {{1010801, 0, 0, 4, 8},
                  {1010402, 1, 1, 1, 8},
                  {1010401, 1, 5, 1, 8},
                  {1010301, 6, 1, 1, 8},
                  {1010204, 9, 5, 1, 8},
                  {1010203, 5, 5, 1, 8},
                  {1010203, 4, 11, 2, 8},
                  {1010202, 9, 11, 2, 8},
                  {1010202, 2, 9, 1, 8},
                  {1010201, 10, 1, 1, 8},
                  {1010201, 12, 1, 3, 8},
                  {1010201, 9, 13, 2, 8},
                  {1010201, 12, 13, 4, 8}});
         employSampleStaff(2, 2);
         enterSampleRestaurant();
         runSampleBusiness({8, 4, 2, 1, 1}, 24);
         letPass(45);
     }},
    {"MainScene/visit",
     [] {
         FriendData->On_FriendData = {.player_id = 7, .level = 12, .icon = 6004, .name = said("고양이네부엌")};
         FriendData->addFriend(*FriendData->On_FriendData);
         FriendData->Home_MsgData = {.chapter_id = 3,
                                     .moods = 128,
                                     .custmer_time = 3,
                                     .friend_team = {{6004, 1, 1}, {6010, 2, 2}, {6009, 3, 3}},
                                     .scene_level = RoleData->player_info.ct_level,
                                     .menus = {20001, 20002, 20003},
                                     .dan_rank = 4};
         FriendData->Own_MapAdorn = CTAdornData->OnMap_Adorn_Data;
         mainScene();
         QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
         letPass(33);
     }},
    {"LoadingLayer", [] { ScreenLayer::open<LoadingLayer>(); }},
    {"PersonHotHelp",
     [] {
         mainScene();
         ScreenLayer::open<PersonHotHelp>();
     }},
    {"ResLevelUpLayer",
     [] {
         mainScene();
         ScreenLayer::open<ResLevelUpLayer>(9);
     }},
    {"HelpLayer", Screens::onlyWhere(&Edition::hasHelpButtons,
                                     [] {
                                         mainScene();
                                         ScreenLayer::open<HelpLayer>(MAIN_HOME_HELP);
                                     })},
};

}  // namespace
