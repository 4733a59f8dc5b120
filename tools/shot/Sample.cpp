#include "Sample.h"

#include "app/DataCenter/RoleData.h"

void loadSamplePlayer() {
    auto& player = RoleData->player_info;
    player.player_id = 1001;
    player.name = "곰돌이식당주인";
    player.icon_id = 6001;
    player.level = 36;
    player.guide = 10000;
    player.gold = 12'345'678;
    player.pink_diamond = 2'450;
    player.blue_diamond = 13'800;
    player.zelk_coin = 5'120;
    player.adorn_coin = 860;
    player.friend_point = 340;
    player.ad_coin = 25;
    player.ct_level = 8;
    player.ct_exp = 4'200;
    player.chapter_id = 3;
    player.rating = 1'240;
    player.Hot_num = 356;
}
