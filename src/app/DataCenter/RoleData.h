#pragma once

#include <cstdint>
#include <string>

#include "app/Shared.h"
#include "rules/formulas/Tutorial.h"

// The logged-in player. Writing a field notifies nobody: the code that writes it also dispatches the event that screens
// listen to.
class RoleDataModule {
public:
    struct PlayerInfo {
        int player_id = 0;
        std::string name;
        int icon_id = 0;  // row of st_head
        int level = 1;
        std::int64_t exp = 0;  // within the level
        int guide = 0;         // how far the tutorial is
        bool hasFinishedGuide() const { return guide >= tutorial::finished; }

        std::int64_t gold = 0;
        std::int64_t pink_diamond = 0;
        std::int64_t blue_diamond = 0;
        std::int64_t zelk_coin = 0;
        std::int64_t adorn_coin = 0;
        std::int64_t friend_point = 0;
        std::int64_t ad_coin = 0;
        std::int64_t charge = 0;  // all that was ever paid

        int ct_level = 1;  // of the restaurant, 1 to 15
        std::int64_t ct_exp = 0;
        bool business = false;  // the restaurant is open
        int chapter_id = 0;
        int rating = 0;
        int Hot_num = 0;  // popularity
        int summon_num = 0;
        int sale_food_num = 0;
        int make_food_num = 0;
    } player_info;
    int last_level = 0;  // of the player, as last announced to him

    struct VipInfo {
        int vip_level = 0;
        bool is_get_daily_reward = false;
        int vip_rewarded = 0;  // bit (level - 1) = the gift of that level was claimed
    } vip_info;

    // With which account the player has logged in, and on which server.
    std::string user_id;
    int platform = 0;
    std::string machine_info;
    int server_id = 0;
    std::string server_name;
    bool is_server_full = false;
    bool has_login = false;
    std::int64_t server_time = 0;  // as last received; ServerTime counts on from it
    std::int64_t create_time = 0;  // of the player
    // Digests of the static tables and of the code: the client's, and those that the server expects.
    std::string data_md5, fight_md5;
    std::string sdata_md5, sfight_md5;

    bool hasCanGetVipReward() const;

    // The notice poster: whether it may show today, and the player's wish not to see it again today.
    bool CheckPosterDef() const;
    void setPosterDef(bool hide_today);
};
inline Shared<RoleDataModule> RoleData;
