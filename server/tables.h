#pragma once

#include <filesystem>

#include "engine/text/Catalogue.h"
#include "rules/GameTables.h"
#include "rules/Ids.h"

// One of the rewards that can be drawn from a pool.
struct RewardPoolRow {
    COLUMNS;
    NUMBERS(pool_id, reward_type, item_id, number, range, weight, res_level, player_level);
};

struct VipRow {
    COLUMNS;
    NUMBERS(vip_level, money, vip_reward_id, vipday_reward_id);
};

// The tables that the client reads, from the same files, and those that only the server needs.
struct Tables : GameTables {
    explicit Tables(const std::filesystem::path& folder, const engine::Catalogue& language = {});

    // A named constant of the game; throws, naming it, when there is none.
    int constant(std::string_view key) const;
    // A named text of the game; empty if there is none.
    std::string text(std::string_view key) const { return std::string(st_const_data.find(key).value_or("")); }

    std::string digest;  // of those tables that the client also reads

    COLUMNS;
    TABLE(st_reward_pool, Lists<RewardPoolRow, &RewardPoolRow::pool_id>);
    TABLE(st_vip, ByKey<VipRow, &VipRow::vip_level>);
};
