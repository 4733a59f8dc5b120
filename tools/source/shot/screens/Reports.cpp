#include "../Business.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/MenuData.h"
#include "app/MainUI/CTJianBaoLayer.h"
#include "app/MainUI/CTOfflineLayer.h"
#include "app/MainUI/GukeVipTipLayer.h"
#include "app/MainUI/RoleLevelUpLayer.h"
#include "app/chapter/ChapterLayer.h"
#include "rules/Ids.h"

namespace {

void atWork() {
    employSampleStaff(1, 1);
    enterSampleRestaurant();
}

void showVip(bool delighted) {
    atWork();
    const MainMenu& dish = MenuData->mainMenuData.begin()->second;
    CustomerTalk& guest = GuestData->GukeTalkData[1];
    guest = {
        .id = 1, .menu_id = dish.menu_id, .gird_id = dish.gird_id, .pet_id = 5004, .NameStr = said("우아한 편집장")};
    guest.SmellData.verdict.met = {true, delighted, true};
    guest.SmellData.dish[3] = delighted ? 0 : 9999;
    guest.SmellData.add_player_exp = 300;
    GuestData->addTalkData(1, customers::COMMENT_VISIT, delighted ? 10 : 7);
    wire::CustomerReply& payment = GuestData->GukeVipData.emplace();
    payment.set_id(1);
    payment.set_vip_gold(delighted ? 24000 : 11760);
    if (delighted) {
        auto& gift = *payment.add_rewards();
        gift.set_reward_type(RW_PROP);
        gift.set_item_id(PROP_BLUE_DIAMOND_ID);
        gift.set_number(5);
    }
    ScreenLayer::open<GukeVipTipLayer>();
}

const Screens reports{
    {"ChapterLayer",
     [] {
         atWork();
         ScreenLayer::open<ChapterLayer>();
     }},
    {"CTJianBaoLayer",
     [] {
         atWork();
         CTJianBaoData->Guke_Num = 16;
         CTJianBaoData->OK_Num = {16, 12, 14, 16, 9, 13, 5, 16};
         ScreenLayer::open<CTJianBaoLayer>();
     }},
    {"GukeVipTipLayer", [] { showVip(false); }},
    {"GukeVipTipLayer/delighted", [] { showVip(true); }},
    {"CTOfflineLayer",
     [] {
         atWork();
         ScreenLayer::open<CTOfflineLayer>(43200, 360, 12000);
     }},
    {"RoleLevelUpLayer",
     [] {
         atWork();
         ScreenLayer::open<RoleLevelUpLayer>(9, 10);
     }},
};

}  // namespace
