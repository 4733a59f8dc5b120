#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/QvEventCenter/QvEvent.h"

// The data for the reports of a war between two guilds.
struct DyGuildWar {
    enum Camp { CAMP_NONE, CAMP_RED, CAMP_BLUE };
    struct Fight {
        std::int64_t time_stamp = 0;
        Camp call_camp = CAMP_NONE;  // the side that called in a ghost, if any
        Camp def_camp = CAMP_NONE, win_camp = CAMP_NONE;
        std::string red_player_name, blue_player_name;
        int replay_id = 0;
    };
    struct Skill {
        std::int64_t time_stamp = 0;
        int guild_id = 0;
        std::string player_name;
        int tech_id = 0;
        int fort_id = 0;  // 0 = everywhere
    };

    Camp my_camp = CAMP_NONE;
    std::string guild_name;
    int enemy_guild_id = 0;
    std::string enemy_guild_name;
    std::vector<Fight> my_results;
    std::vector<Skill> use_skills;
    std::map<int, std::string> skill_names, fort_names;

    // The replay that the player has asked for.
    enum Ghost { noGhost, ghostRight, ghostLeft };
    int target_replay_id = 0;
    Ghost ghost_type = noGhost;
    std::string target_right_name, target_left_name;
};

namespace QvEvent {

inline constexpr Event<> GuildBattleGetResults{"GuildBattle.GetResults"};
inline constexpr Event<> GuildBattleWeatchReplay{"GuildBattle.WeatchReplay"};

}  // namespace QvEvent
