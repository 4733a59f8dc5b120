#include "app/DataCenter/FriendData.h"

#include <algorithm>
#include <utility>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/DyChat.h"
#include "app/Define.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FriendEvents.h"
#include "app/events/MainScreenEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/texts/FriendTexts.h"
#include "friend.pb.h"
#include "rules/formulas/Player.h"

namespace {

using List = FriendDataModule::List;

constexpr int openingLevel = 2, smallestTeam = 4;

auto* lookUp(auto& list, int player_id) {
    const auto found = std::ranges::find(list, player_id, &FriendInfo::player_id);
    return found == list.end() ? nullptr : &*found;
}

void put(List& list, const FriendInfo& player) {
    FriendInfo* held = lookUp(list, player.player_id);
    (held ? *held : list.emplace_back()) = player;
}

List withoutDoubles(const List& players) {
    List list;
    for (const FriendInfo& player : players) put(list, player);
    return list;
}

void drop(List& list, const FriendDataModule::Ids& ids) {
    std::erase_if(list, [&](const FriendInfo& player) { return std::ranges::count(ids, player.player_id) > 0; });
}

// True for a restaurant that cannot be visited.
bool checkFriendMsgData(const wire::SGetFriendScene& msg) {
    return msg.chapter_id() <= 0 || msg.scene_level() < openingLevel || msg.menus().empty() ||
           msg.friend_team_size() < smallestTeam;
}

FriendDataModule::Restaurant createFriendMsgData(const wire::SGetFriendScene& msg) {
    FriendDataModule::Restaurant restaurant{
        .chapter_id = msg.chapter_id(),
        .moods = msg.moods(),
        .custmer_time = msg.custmer_time(),
        .scene_level = std::min<int>(msg.scene_level(), Max_CT_Level),
        .menus = {msg.menus().begin(), msg.menus().end()},
        .need_materials = {msg.need_materials().begin(), msg.need_materials().end()},
        .dan_rank = msg.dan_rank(),
        .sale_wait = msg.sale_wait()};
    for (const auto& slot : msg.friend_team())
        restaurant.friend_team.push_back({slot.pet_id(), slot.gird_id(), slot.job()});
    if (const auto& sale = msg.food_sale(); sale.player_id())
        restaurant.food_sale = {sale.player_id(), sale.end_time(), sale.menu_id(),
                                sale.icon(),      sale.name(),     sale.score()};
    return restaurant;
}

}  // namespace

// ---- the lists ----

void FriendDataModule::initData(const List& friends, const List& verify, const List& black) {
    friend_list = withoutDoubles(friends);
    verify_list = withoutDoubles(verify);
    black_list = withoutDoubles(black);
    std::erase_if(Local_Remove_Friend_Tab, [this](int id) { return !getFriendData(id); });
}

void FriendDataModule::initAddlistData(const List& friend_datas) {
    add_list = withoutDoubles(friend_datas);
    std::erase_if(add_list, [this](const FriendInfo& player) { return isBlacklisted(player.player_id); });
}

void FriendDataModule::setAddlistData(const Ids& ids, bool remove_key) {
    if (remove_key) drop(add_list, ids);
}

void FriendDataModule::addFriend(const FriendInfo& friend_data) {
    put(friend_list, friend_data);
    drop(verify_list, {friend_data.player_id});
    setAddlistData({friend_data.player_id}, true);
}

void FriendDataModule::removeFriendData(const Ids& ids) {
    drop(friend_list, ids);
    for (const int id : ids) Local_Remove_Friend_Tab.erase(id);
}

void FriendDataModule::addVerifyData(const FriendInfo& friend_data) { put(verify_list, friend_data); }

void FriendDataModule::setVerifyData(const Ids& answered, const List& accepted) {
    for (const FriendInfo& player : accepted) addFriend(player);
    drop(verify_list, answered);
}

void FriendDataModule::addBlackFriend(const List& black_tab) {
    for (const FriendInfo& player : black_tab) {
        put(black_list, player);
        removeFriendData({player.player_id});
        setAddlistData({player.player_id}, true);
        drop(verify_list, {player.player_id});
    }
}

void FriendDataModule::removeBlackFriend(const Ids& ids) { drop(black_list, ids); }

void FriendDataModule::setFriendPointData(const Ids& ids, PointChange is_Get) {
    for (const int id : ids) {
        FriendInfo* player = lookUp(friend_list, id);
        if (!player) continue;
        if (is_Get == given) {
            player->is_send_friend_point = true;
        } else {
            player->is_get_friend_point = is_Get == received ? friendship::pointWaits : friendship::pointClaimed;
        }
    }
}

const FriendInfo* FriendDataModule::getFriendData(int player_id) const { return lookUp(friend_list, player_id); }

bool FriendDataModule::isBlacklisted(int player_id) const { return lookUp(black_list, player_id); }

FriendDataModule::Ids FriendDataModule::checkFirendPoint() const {
    Ids ids;
    for (const FriendInfo& player : friend_list)
        if (player.hasPointWaiting()) ids.push_back(player.player_id);
    return ids;
}

bool FriendDataModule::hasUnreadChat(int player_id) const {
    return OnChatFriendID != player_id && DyChat->CheckRedPoint(player_id);
}

bool FriendDataModule::hasNewsOfFriends() const {
    return std::ranges::any_of(friend_list, [this](const FriendInfo& player) {
        return player.hasPointWaiting() || hasUnreadChat(player.player_id);
    });
}

// ---- a visit ----

void FriendDataModule::setFriendHomeData(const wire::SGetFriendScene& msg) {
    const auto host = std::exchange(askedFriend, std::nullopt);
    if (!host) return;
    if (checkFriendMsgData(msg))
        return void(QvEventCenter->DispichEvent(QvEvent::ShowMessage, Language->friend_.friend_not_open));
    QvEventCenter->DispichEvent(QvEvent::CloseBusiness, false);
    On_FriendData = host;
    Home_MsgData = createFriendMsgData(msg);
    takeRoom(msg);
    QvEventCenter->DispichEvent(QvEvent::setFriendHomeView, true);
    QvEventCenter->DispichEvent(QvEvent::removeFriendCellLayer);
    QvEventCenter->DispichEvent(QvEvent::removeFriendLayer);
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
    CTAdornData->letRoomGrow();  // while the player is away from it
}

// When the player goes from one friend to the next, his own room has already been put aside.
void FriendDataModule::takeRoom(const wire::SGetFriendScene& msg) {
    auto& placed = CTAdornData->OnMap_Adorn_Data;
    if (!isVisiting()) {
        Own_Tile_M = CTTileData->Tile_M;
        Own_Tile_N = CTTileData->Tile_N;
        CTWallData->keepFrontWalls();
        Own_MapAdorn = std::move(placed);
    }
    CTTileData->Tile_M = CTTileData->Tile_N = player::roomAt(Home_MsgData->scene_level);
    placed.clear();
    for (const auto& adorn : msg.friend_adorns())
        placed[adorn.id()] = {adorn.id(), adorn.config_id(), adorn.level(), adorn.m(), adorn.n(), adorn.direction()};
}

void FriendDataModule::endVisit() {
    On_FriendData.reset();
    Home_MsgData.reset();
    CTTileData->Hj_Look_Key = CTTileData->Ss_Look_Key = false;  // the main screen has no switch for them
    if (isVisiting()) {
        CTTileData->Tile_M = Own_Tile_M;
        CTTileData->Tile_N = Own_Tile_N;
        CTWallData->restoreFrontWalls();
        CTAdornData->OnMap_Adorn_Data = *std::exchange(Own_MapAdorn, std::nullopt);
    }
    QvEventCenter->DispichEvent(QvEvent::InitFurniture);
}

std::vector<FriendDataModule::Staff> FriendDataModule::getFriendTeamData(int job) const {
    auto staff = Home_MsgData ? Home_MsgData->friend_team : std::vector<Staff>();
    std::erase_if(staff, [job](const Staff& slot) { return slot.pet_id <= 0 || slot.job != job; });
    return staff;
}
