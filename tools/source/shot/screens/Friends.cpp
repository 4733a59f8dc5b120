#include "../Business.h"
#include "../Screens.h"
#include "Sample.h"
#include "app/Chat/ChatLayer.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Friend/CTFriendChatLayer.h"
#include "app/Friend/FriendCellLayer.h"
#include "app/Friend/FriendLayer.h"
#include "app/Friend/FriendSaleLayer.h"
#include "app/Friend/FriendSongLayer.h"
#include "app/MyApp.h"
#include "app/events/ChatEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/ServerTime.h"
#include "engine/scene/Loop.h"

using enum FriendDataModule::Tab;

namespace {

constexpr int host = 101, dish = 20001, rice = 800032;

ChatMessage lineOf(const FriendInfo& who, const std::string& talk, int ad_id = 0) {
    return {.player_id = who.player_id,
            .player_name = who.name,
            .level = who.level,
            .icon = who.icon,
            .talk = said(talk),
            .ad_id = ad_id,
            .time = ServerTime->getTime()};
}

void meetFriends() {
    FriendDataModule::List all;
    for (const char* name : {"콩콩분식", "낮잠다방", "발바닥빵집", "세상에서제일긴이름", "Mia", "달밤포차", "뼈다귀네",
                             "골골찻집", "별빛정원"}) {
        const int n = static_cast<int>(all.size());
        all.push_back({host + n, 7 + n * 6, 6001 + n, said(name), 1 + n * 15 / 8, n == 1, n % 3 == 0});
    }
    FriendData->initData(all, {all[4], all[5], all[7], all[8]}, {all[6], all[3]});
    FriendData->initAddlistData(all);
    FriendData->My_Seed_Num = 1;
    FriendData->My_Get_Num = 10;
    FriendData->Local_Remove_Friend_Tab = {host + 1};

    const auto& player = RoleData->player_info;
    const FriendInfo me{player.player_id, player.level, player.icon_id, player.name};
    DyChat->chatMessage.assign(
        {lineOf(all[1], "오늘 대회 주제가 뭐예요?"),
         {.type = chats::shout, .talk = said("별빛정원이 레스토랑 레벨 15가 되었어요!")},
         lineOf(me, "국수래요! 저는 벌써 세 그릇이나 냈어요. 고추를 조금만 넣으면 점수가 훨씬 잘 나오더라고요."),
         lineOf(all[3], "우리 가게 광고에 엄지 한 번만 눌러 주세요", 1),
         lineOf(all[4], "Hello!")});
    DyChat->friend_tab[host + 2].assign({lineOf(all[2], "당근 고마워요!"), lineOf(me, "새 식탁 정말 예쁘던데요?"),
                                         lineOf(all[2], "달빛정원 세트예요. 손님들도 좋아해요!"),
                                         lineOf(me, "또 놀러 갈게요.")});
    MyApp->enterScene("MainScene");
}

template <class Screen>
Screens::Open withFriends(auto... arguments) {
    return [=] {
        meetFriends();
        ScreenLayer::open<Screen>(arguments...);
    };
}

// Opens a tab of the friends' list over the running restaurant.
Screens::Open sheet(FriendDataModule::Tab tab, bool befriended = true) {
    return [=] {
        if (befriended)
            meetFriends();
        else
            MyApp->enterScene("MainScene");
        inBusiness(26);
        ScreenLayer::open<FriendLayer>(tab);
    };
}

Screens::Open cardOn(FriendDataModule::Tab tab) {
    return [=] {
        meetFriends();
        ScreenLayer::open<FriendCellLayer>(FriendData->friend_list[3], tab);
    };
}

// Opens a popup during a visit to a friend. `seller` returns the player whose dish is on sale at the friend's
// restaurant.
template <class Popup>
Screens::Open atFriends(std::function<int()> seller = {}) {
    return [=] {
        meetFriends();
        FriendData->On_FriendData = FriendData->friend_list.front();
        FriendData->Home_MsgData = {.moods = 340, .friend_team = {{6004, 0, 1}}, .need_materials = {rice}};
        if (seller)
            FriendData->Home_MsgData->food_sale = {seller(), ServerTime->getTime() + 5000, dish, 6002, said("낮잠다방"),
                                                   400};
        for (const MaterialRow& row : ConfigData->st_menu_material) {
            if (row.quality == 2 + row.group_id % 4 && MenuData->foreverMaterialData.size() < 8)
                MenuData->foreverMaterialData[row.config_id] = {MenuDataModule::forEver};
        }
        QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
        ScreenLayer::open<Popup>();
    };
}

struct GiftChoice : FriendSongLayer {
    GiftChoice() { CreateChooseLayer(); }
};

struct NothingToGive : FriendSongLayer {
    NothingToGive() {
        MenuData->foreverMaterialData.clear();
        CreateChooseLayer();
    }
};

void announce() {
    meetFriends();
    inBusiness(26);
    DyChat->is_show_barrage = true;
    for (const auto& [vip_level, talk] : {std::pair(0, "오늘도 맛있는 하루 보내세요!"),
                                          {5, "클로버 주고받을 친구 구해요"},
                                          {9, "리그 1등 축하해요!"},
                                          {13, "새 메뉴 나왔어요"}}) {
        QvEventCenter->DispichEvent(QvEvent::addBarrage, {.vip_level = vip_level, .talk = said(talk)});
        engine::Loop::current()->advance(vip_level ? 0.8 : 9);  // the first line has passed by then
    }
    DyChat->SystemChatData = {DyChat->chatMessage[1]};
    QvEventCenter->DispichEvent(QvEvent::UpdataSystemCell);
    engine::Loop::current()->advance(3.1);
}

const Screens screens{
    {"FriendLayer", sheet(friendsTab)},
    {"FriendLayer/none", sheet(friendsTab, false)},
    {"FriendLayer/add", sheet(addTab)},
    {"FriendLayer/requests", sheet(requestsTab)},
    {"FriendLayer/blacklist", sheet(blacklistTab)},
    {"FriendLayer/delete", sheet(deleteTab)},
    {"FriendCellLayer", cardOn(friendsTab)},
    {"FriendCellLayer/request", cardOn(requestsTab)},
    {"FriendSaleLayer", atFriends<FriendSaleLayer>()},
    {"FriendSaleLayer/own", atFriends<FriendSaleLayer>([] { return RoleData->player_info.player_id; })},
    {"FriendSaleLayer/taken", atFriends<FriendSaleLayer>([] { return host + 1; })},
    {"FriendSongLayer", atFriends<FriendSongLayer>()},
    {"FriendSongLayer/choice", atFriends<GiftChoice>()},
    {"FriendSongLayer/nothing", atFriends<NothingToGive>()},
    {"CTFriendChatLayer", withFriends<CTFriendChatLayer>(host + 2)},
    {"ChatLayer", withFriends<ChatLayer>()},
    {"ChatLayer/ticker", announce},
};

}  // namespace
