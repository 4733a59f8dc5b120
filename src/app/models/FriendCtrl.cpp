#include <algorithm>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/FriendEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/models/MessageHandlers.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/items/RewardTip.h"
#include "app/texts/ChatTexts.h"
#include "app/texts/FriendTexts.h"
#include "friend.pb.h"
#include "menu.pb.h"

namespace {

using enum FriendDataModule::Tab;

enum Report { requestArrived = 111, requestsAnswered, pointsGiven, restaurantReceived, dishConsigned };
constexpr int visitPage = 13;

const texts::Friends& text() { return Language->friend_; }

// ---- from the wire ----

template <class Player>
FriendInfo infoOf(const Player& from) {
    FriendInfo info{from.player_id(), from.level(), from.icon(), from.name(), from.dan()};
    if constexpr (std::is_same_v<Player, wire::FriendInfo>) {
        info.is_send_friend_point = from.is_send_friend_point() != 0;
        info.is_get_friend_point = from.is_get_friend_point();
    }
    return info;
}

FriendDataModule::List listOf(const auto& players) {
    FriendDataModule::List list;
    for (const auto& player : players) list.push_back(infoOf(player));
    return list;
}

FriendDataModule::Ids idsOf(const google::protobuf::RepeatedField<int>& ids) { return {ids.begin(), ids.end()}; }

// Returns whether the server has refused. If so, tells the player why: with the text that `words` has for this code, or
// else with ErrMessage.
bool isRefused(int ret, std::initializer_list<std::pair<int, std::string_view>> words = {}) {
    if (ret == wire::SUCCESS) return false;
    const auto own = std::ranges::find(words, ret, &std::pair<int, std::string_view>::first);
    own == words.end() ? ErrMessage->show(ret) : MoveMessage->show(own->second);
    return true;
}

// Call after the lists of these tabs have changed. What waits for the player may have changed with them.
void changed(std::initializer_list<FriendDataModule::Tab> tabs) {
    if (std::ranges::count(tabs, FriendData->On_FriendLayer_Index))
        QvEventCenter->DispichEvent(QvEvent::updateFriendLayer);
    QvEventCenter->DispichEvent(QvEvent::checkFriendPoint);
    QvEventCenter->DispichEvent(QvEvent::updateHomeFriendRedPoint);
}

// ---- becoming friends ----

void onFriendInfo(const wire::SGetFriendInfo& msg) {
    FriendData->My_Seed_Num = msg.send_friend_point_num();
    FriendData->My_Get_Num = msg.get_friend_point_num();
    FriendData->initData(listOf(msg.friends()), listOf(msg.verify_list()), listOf(msg.black_list()));
    changed({friendsTab, requestsTab, blacklistTab, deleteTab});
    QvEventCenter->DispichEvent(QvEvent::updateFriendCellLayer);
}

void onRecommended(const wire::SGetRecommendFriends& msg) {
    FriendData->initAddlistData(listOf(msg.friend_datas()));
    changed({addTab});
}

void onSearch(const wire::SSearchFriend& msg) {
    if (isRefused(msg.ret(), {{wire::NOT_FIND_PLAYER_DATA, text().not_find_friend}})) return;
    Ways::foundPlayer(infoOf(msg.friend_data()));
}

void onAsked(const wire::SAddFriend& msg) {
    if (isRefused(msg.ret(), {{wire::HAS_VERIFY_FRIEND, text().send_add_to},
                              {wire::HAS_PLAYER_BLACK_LIST, text().on_black_list_me},
                              {wire::HAS_BLACK_LIST, text().on_black_list_you}}))
        return;
    changed({addTab});
    MoveMessage->show(text().send_add_success);
}

void onAnswered(const wire::SVerifyFriends& msg) {
    const auto& whoseListIsFull = FriendData->checkFriendNumMax() ? text().friend_max_num : text().friend_max_num_there;
    if (isRefused(msg.ret(), {{wire::HAS_FRIEND, text().is_friend_me}, {wire::FRIENDS_FULL, whoseListIsFull}})) return;
    FriendDataModule::Ids answered;
    FriendDataModule::List accepted;
    for (const wire::VerifyData& answer : msg.verify_datas()) {
        answered.push_back(answer.player_id());
        if (answer.state() == friendship::accepted && answer.has_friend_data())
            accepted.push_back(infoOf(answer.friend_data()));
    }
    FriendData->setVerifyData(answered, accepted);
    changed({requestsTab});
    SDKCenter->setEventInfo({}, requestsAnswered);
}

void onNewFriend(const wire::SNewFriend& msg) {
    FriendData->addFriend(infoOf(msg.friend_data()));
    changed({friendsTab, addTab, requestsTab, deleteTab});
    MoveMessage->show(text().find_new_friend);
}

void onNewRequest(const wire::SNewVerifyFriend& msg) {
    FriendData->addVerifyData(infoOf(msg.friend_data()));
    changed({requestsTab});
    MoveMessage->show(text().new_friend_add);
    SDKCenter->setEventInfo({}, requestArrived);
}

// ---- points ----

void changePoints(const FriendDataModule::Ids& ids, FriendDataModule::PointChange change) {
    FriendData->setFriendPointData(ids, change);
    changed({friendsTab});
    QvEventCenter->DispichEvent(QvEvent::updateFriendCellLayer);
}

void onPointsGiven(const wire::SSendFriendPoint& msg) {
    MoveMessage->show(text().give_friend_point);
    FriendData->My_Seed_Num += msg.friend_ids_size();
    changePoints(idsOf(msg.friend_ids()), FriendDataModule::given);
    SDKCenter->setEventInfo({}, pointsGiven);
}

void onPointsClaimed(const wire::SGiveFriendPoint& msg) {
    FriendData->My_Get_Num += msg.friend_ids_size();
    RewardTip->addToShow(RW_PROP, PROP_FRIEND_POINT, msg.friend_ids_size());
    changePoints(idsOf(msg.friend_ids()), FriendDataModule::claimed);
}

void onPointReceived(const wire::SNewGiveFriendPoint& msg) {
    changePoints({msg.friend_id()}, FriendDataModule::received);
    MoveMessage->show(text().get_friend_point);
}

// ---- parting ----

void onDeleted(const wire::SDelFriends& msg) {
    FriendData->removeFriendData(idsOf(msg.player_ids()));
    changed({friendsTab, deleteTab});
}

// Tells the player only if he is visiting that friend or chatting with him, since windows close there.
void onLeft(const wire::SReleiveFriend& msg) {
    FriendData->removeFriendData({msg.friend_id()});
    const auto& host = FriendData->On_FriendData;
    if (host && host->player_id == msg.friend_id())
        MoveMessage->show(text().host_left(host->name));
    else if (FriendData->OnChatFriendID == msg.friend_id())
        MoveMessage->show(Language->chatui.not_friends);
    changed({friendsTab, deleteTab});
    if (FriendData->On_FriendLayer_Index == friendsTab)
        QvEventCenter->DispichEvent(QvEvent::updateFriendCellLayer, msg.friend_id());
}

void onBlacklisted(const wire::SAddBlackList& msg) {
    if (msg.black_datas().empty()) return MoveMessage->show(text().not_find_black);
    FriendData->addBlackFriend(listOf(msg.black_datas()));
    changed({friendsTab, blacklistTab, deleteTab});
}

void onForgiven(const wire::SDelBlackList& msg) {
    for (const wire::BlackData& entry : msg.black_datas()) FriendData->removeBlackFriend({entry.player_id()});
    changed({blacklistTab});
}

// ---- visits ----

void onRestaurant(const wire::SGetFriendScene& msg) {
    if (isRefused(msg.ret())) return FriendData->askedFriend.reset();
    SDKCenter->reportPage(visitPage);
    FriendData->setFriendHomeData(msg);
    SDKCenter->setEventInfo({{"userid", RoleData->user_id}}, restaurantReceived);
}

void onConsigned(const wire::SAddFoodSale& msg) {
    auto& restaurant = FriendData->Home_MsgData;
    if (!restaurant) return;
    restaurant->food_sale.reset();
    const int score = std::exchange(restaurant->addMenuScore, 0);
    if (isRefused(msg.ret())) return;
    const auto& player = RoleData->player_info;
    MenuData->chanegMenuConsignor(msg.menu_id(), true);
    restaurant->food_sale = {player.player_id, msg.end_time(), msg.menu_id(), player.icon_id, player.name, score};
    restaurant->sale_wait = friendship::daysBetweenSales;
    QvEventCenter->DispichEvent(QvEvent::updateFriendSaleLayer);
    QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
    if (const MenuRow* recipe = ConfigData->st_menu.find(msg.menu_id())) {
        SDKCenter->setEventInfo(
            {{"recipeid", std::to_string(recipe->menu_id)}, {"quality", std::to_string(recipe->menu_quality)}},
            dishConsigned);
    }
}

void onMaterialGiven(const wire::SGiveMaterial&) {
    const auto* gift = NetEngine->answeredRequest<wire::CGiveMaterial>();
    if (gift && FriendData->Home_MsgData) {
        auto& wanted = FriendData->Home_MsgData->need_materials;
        if (const auto wish = std::ranges::find(wanted, gift->material_id()); wish != wanted.end()) wanted.erase(wish);
    }
    MoveMessage->show(edition().namesGifts ? text().give_friend_material : text().give_friend_point);
    QvEventCenter->DispichEvent(QvEvent::UpdataSongUI);
}

// Handles the messages about friends and visits.
struct FriendCtrl : MessageHandlers {
    void init() override;
};

const MessageHandlers::Offer offer(makes<FriendCtrl>);

}  // namespace

void FriendCtrl::init() {
    on<wire::SGetFriendScene>(onRestaurant);
    on<wire::SGetFriendInfo>(onFriendInfo);
    on<wire::SGetRecommendFriends>(onRecommended);
    on<wire::SVerifyFriends>(onAnswered);
    on<wire::SAddFriend>(onAsked);
    on<wire::SSearchFriend>(onSearch);
    onSuccess<wire::SSendFriendPoint>(onPointsGiven);
    onSuccess<wire::SGiveFriendPoint>(onPointsClaimed);
    onSuccess<wire::SDelFriends>(onDeleted);
    onSuccess<wire::SDelBlackList>(onForgiven);
    onSuccess<wire::SAddBlackList>(onBlacklisted);
    on<wire::SAddFoodSale>(onConsigned);
    onSuccess<wire::SAddNeedMaterial>([](const auto&) {
        const bool isAlone = FriendData->friend_list.empty();
        MoveMessage->show(isAlone ? text().add_need_material_alone : text().add_need_material);
    });
    onSuccess<wire::SGiveMaterial>(onMaterialGiven);
    on<wire::SNewFriend>(onNewFriend);
    on<wire::SNewVerifyFriend>(onNewRequest);
    on<wire::SNewGiveFriendPoint>(onPointReceived);
    on<wire::SReleiveFriend>(onLeft);
}
