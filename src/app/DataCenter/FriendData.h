#pragma once

#include <map>
#include <optional>
#include <string>

#include "app/DataCenter/AdornNode.h"
#include "app/Shared.h"

// Friends, requests and the blacklist. So far only who is being visited.
class FriendDataModule {
public:
    bool waiting = false;  // a request, a friend point or a message
    bool checkHomeSceneRedPoint() const { return waiting; }

    struct Friend {
        int player_id = 0;
        int level = 1;
        int icon = 0;
        std::string name;
        bool is_get_friend_point = false;  // there is one to take
    };
    struct Restaurant {
        int moods = 0;  // popularity
        int scene_level = 1;
        int dan_rank = 0;
        int addMenuScore = 0;  // of the dish that is being put on sale there
    };
    std::optional<Friend> On_FriendData;
    std::optional<Restaurant> Home_MsgData;

    // While the map shows a friend's restaurant: the player's own, for the way back.
    std::optional<std::map<int, AdornRecord>> Own_MapAdorn;
    int Own_Tile_M = 0, Own_Tile_N = 0;
};
inline Shared<FriendDataModule> FriendData;
