#include "../Business.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/MailData.h"
#include "app/Define.h"
#include "app/HeadInformation/ChangeHeadLayer.h"
#include "app/HeadInformation/ChangeNameLayer.h"
#include "app/HeadInformation/CodeRewardLayer.h"
#include "app/HeadInformation/InformationLayer.h"
#include "app/Mail/MailListLayer.h"
#include "app/MyApp.h"
#include "app/Setting/SettingLayer.h"
#include "app/public/ServerTime.h"
#include "engine/Platform.h"
#include "engine/files/Settings.h"
#include "player.pb.h"

namespace {

using Mail = MailDataModule::Mail;

void openMails(std::vector<Mail> mails) {
    const auto now = ServerTime->getTime();
    for (Mail& mail : mails) {
        mail.time = now - mail.time * 86400 / 2;
        for (std::string* text : {&mail.title, &mail.sender, &mail.context}) *text = said(*text);
    }
    MailData->setMailList(std::move(mails));
    MyApp->enterScene("MainScene");
    ScreenLayer::open<MailListLayer>();
}

const std::string longLetter =
    "사장님, 지난주 요리 대회에서 온 마을이 놀랄 만큼 멋진 요리를 보여 주셨어요.\n"
    "심사 위원들이 접시까지 핥고 갔다는 소문이 아직도 광장에 돌고 있답니다. 고마운 마음을 담아 작은 선물을 보내요. "
    "30일이 지나면 우체통이 스스로 비워지니 잊지 말고 챙겨 주세요.\n다음 대회에서도 기다릴게요!";

const Screens profile{
    {"MailListLayer",
     [] {
         openMails({{1,
                     "요리 대회 보상",
                     "요리 대회",
                     1,
                     MailDataModule::unread,
                     longLetter,
                     {{RW_PROP, PROP_GOLD_ID, 20000}, {RW_PROP, 3, 30}}},
                    {2, "새 이웃이 편지를 보냈어요", "솜사탕", 2, MailDataModule::read, "안녕하세요!", {}},
                    {3, "개업 축하 선물", "이장님", 9, MailDataModule::claimed, "잘 왔어요.", {{RW_PROP, 3, 50}}}});
     }},
    {"MailListLayer/long",
     [] {
         openMails({{1,
                     "지난주 요리 대회 그랜드마스터 등급 보상이 도착했어요",
                     "꼬리마을 요리 대회 운영 위원회 드림",
                     59,
                     MailDataModule::read,
                     longLetter,
                     {{RW_PROP, PROP_GOLD_ID, 123456789},
                      {RW_MENU, 20019, 1},
                      {RW_MATERIALS, 800141, 3 * 86400},
                      {RW_ICON, 6001, -1},
                      {RW_HERO, 6004, 1},
                      {RW_PROP, 2, 99999}}},
                    {2, "새 이웃이 편지를 보냈어요", "솜사탕", 1, MailDataModule::unread, "안녕하세요!", {}},
                    {3, "출석 선물", "이장님", 4, MailDataModule::claimed, "잘 왔어요.", {{RW_PROP, 3, 50}}},
                    {4, "점검 안내", "운영팀", 13, MailDataModule::read, "", {}},
                    {5, "개업 축하 선물", "이장님", 2, MailDataModule::unread, "", {{RW_PROP, 3, 50}}}});
     }},
    {"MailListLayer/empty", [] { openMails({}); }},
    {"InformationLayer",
     [] {
         CTRankData->selfDan = 4;
         MyApp->enterScene("MainScene");
         ScreenLayer::open<InformationLayer>();
     }},
    {"ChangeHeadLayer",
     [] {
         for (int icon = 6001; icon <= 6004; ++icon) {
             wire::HeadData head;
             head.set_icon_id(icon);
             head.set_end_time(icon == 6002 ? ServerTime->getTime() + 90061 : -1);
             DyHeadIcon->addHead(head);
         }
         MyApp->enterScene("MainScene");
         ScreenLayer::open<ChangeHeadLayer>();
     }},
    {"ChangeNameLayer",
     [] {
         MyApp->enterScene("MainScene");
         ScreenLayer::open<ChangeNameLayer>();
     }},
    {"CodeRewardLayer", [] { MyApp->enterScene("MainScene")->addChild(engine::make<CodeRewardLayer>()); }},
    {"SettingLayer",
     [] {
         MyApp->enterScene("MainScene");
         engine::platform.globals["origin_info"] = {};
         engine::settings.set("Push_Message", false);
         engine::settings.set("musics_volume", 0.6);
         ScreenLayer::open<SettingLayer>();
     }},
    {"SettingLayer/help",
     [] {
         inBusiness(32);
         ScreenLayer::open<SettingLayer>()->onEventHelp();
     }},
};

}  // namespace
