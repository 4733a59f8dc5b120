#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/DataCenter/AdornNode.h"
#include "app/DataCenter/DaysLeft.h"
#include "app/Shared.h"
#include "rules/formulas/Friends.h"

namespace wire {
class SGetFriendScene;
}

// Another player, on any of the lists. The points mean something for friends only.
struct FriendInfo {
    int player_id = 0;
    int level = 0;
    int icon = 0;
    std::string name;
    int dan = 0;                        // the grade; 0 = none
    bool is_send_friend_point = false;  // the player has given today's point
    int is_get_friend_point = friendship::noPoint;

    bool hasPointWaiting() const {
        return is_get_friend_point == friendship::pointWaits || is_get_friend_point == friendship::bonusPointWaits;
    }
};

// A friend's dish on sale in a restaurant. Each restaurant has one place for these.
struct FoodSale {
    int player_id = 0;  // whose it is
    std::int64_t end_time = 0;
    int menu_id = 0;
    int icon = 0;
    std::string name;
    int score = 0;
};

// Friends, players who might become friends, the blacklist, and the restaurant that the player is visiting.
class FriendDataModule {
public:
    static constexpr int Max_Friend_Num = friendship::most;
    using List = std::vector<FriendInfo>;
    using Ids = std::vector<int>;

    // ---- the lists: in the order of arrival, and nobody twice ----
    List friend_list, add_list, verify_list, black_list;
    int My_Seed_Num = 0, My_Get_Num = 0;  // points given and claimed today

    void initData(const List& friends, const List& verify, const List& black);
    void initAddlistData(const List& friend_datas);
    void setAddlistData(const Ids& ids, bool remove_key);
    void addFriend(const FriendInfo& friend_data);
    void removeFriendData(const Ids& ids);
    void addVerifyData(const FriendInfo& friend_data);
    // Removes the requests that have been answered. The players in `accepted` are friends now.
    void setVerifyData(const Ids& answered, const List& accepted);
    void addBlackFriend(const List& black_tab);
    void removeBlackFriend(const Ids& ids);
    enum PointChange { given = 1, received, claimed };
    void setFriendPointData(const Ids& ids, PointChange is_Get);

    const FriendInfo* getFriendData(int player_id) const;  // null for a player who isn't a friend
    bool isBlacklisted(int player_id) const;
    bool checkFriendNumMax() const { return std::ssize(friend_list) >= Max_Friend_Num; }
    Ids checkFirendPoint() const;  // the friends whose point waits
    // Whether this player has written something unread. Always false while the chat with him is open.
    bool hasUnreadChat(int player_id) const;
    bool hasNewsOfFriends() const;  // a point to claim, or an unread line
    bool checkHomeSceneRedPoint() const { return !verify_list.empty() || hasNewsOfFriends(); }

    // ---- what the open screens share ----
    enum Tab { closed, friendsTab, addTab, requestsTab, blacklistTab, deleteTab };
    Tab On_FriendLayer_Index = closed;
    std::set<int> Local_Remove_Friend_Tab;  // ticked, to be deleted
    std::optional<int> OnChatFriendID;

    // ---- a visit ----
    struct Staff {
        int pet_id = 0, gird_id = 0, job = 0;
    };
    struct Restaurant {
        int chapter_id = 0;
        int moods = 0;         // popularity
        int custmer_time = 0;  // seconds between two parties
        std::vector<Staff> friend_team;
        int scene_level = 1;
        std::vector<int> menus, need_materials;
        std::optional<FoodSale> food_sale;
        int dan_rank = 0;
        int addMenuScore = 0;  // of the dish that is being put on sale there
        DaysLeft sale_wait;    // until the player may put a dish on sale at a friend's again
    };
    std::optional<FriendInfo> askedFriend;    // whose restaurant was requested, until the server has answered
    std::optional<FriendInfo> On_FriendData;  // the host
    std::optional<Restaurant> Home_MsgData;

    // While the map shows a friend's restaurant: the player's own, for the way back.
    std::optional<std::map<int, AdornRecord>> Own_MapAdorn;
    int Own_Tile_M = 0, Own_Tile_N = 0;
    bool isVisiting() const { return Own_MapAdorn.has_value(); }

    // Begins the visit to `askedFriend`. If that restaurant hasn't opened yet, only tells the player so.
    void setFriendHomeData(const wire::SGetFriendScene& msg);
    void endVisit();
    std::vector<Staff> getFriendTeamData(int job) const;

private:
    void takeRoom(const wire::SGetFriendScene& msg);
};
inline Shared<FriendDataModule> FriendData;
