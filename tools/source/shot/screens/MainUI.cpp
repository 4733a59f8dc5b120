#include "../Screens.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MailData.h"
#include "app/DataCenter/MissionData.h"
#include "app/Define.h"
#include "app/JapanUI/HelpLayer.h"
#include "app/MainUI/MainScene.h"
#include "app/MapTile/MainMapLayer.h"
#include "app/MyApp.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/public/PersonHotHelp.h"
#include "engine/scene/Loop.h"

namespace {

MainScene& mainScene() { return dynamic_cast<MainScene&>(*MyApp->enterScene("MainScene")); }

const Screens mainUI{
    {"MainMapLayer", [] { engine::Loop::current()->scene()->addChild(engine::make<MainMapLayer>()); }},
    {"MainScene/news",
     [] {
         for (int id = 1; id <= 5; ++id) MailData->addNewMail({.mail_id = id});
         MissionData->waiting = DyActivity->waiting = true;
         mainScene();
         Define->ButtonTalkData.add(TalkQueues::customerDelighted);
         QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
         QvEventCenter->DispichEvent(QvEvent::addChatRedPoint, false);
     }},
    {"MainScene/visit",
     [] {
         FriendData->On_FriendData = {.player_id = 7, .level = 12, .icon = 6004, .name = "고양이네부엌"};
         FriendData->Home_MsgData = {.moods = 128, .scene_level = 6, .dan_rank = 4};
         mainScene();
         QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
     }},
    {"PersonHotHelp", [] { ScreenLayer::open<PersonHotHelp>(static_cast<HostScene&>(mainScene())); }},
    {"ResLevelUpLayer",
     [] {
         mainScene();
         QvEventCenter->DispichEvent(QvEvent::ResLevelUp, 9);
     }},
    {"HelpLayer",
     [] {
         mainScene();
         ScreenLayer::open<HelpLayer>(MAIN_HOME_HELP);
     }},
};

}  // namespace
