#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "app/Shared.h"
#include "rules/formulas/League.h"

struct FoodData;
struct LeagueRewardRow;
struct ThemeLeagueRow;

// The league of the day: how the player stands, and the dishes that wait in its slots.
class DyLeagueModule {
public:
    struct Info {
        int theme_id = 0;  // 0 = no league today
        int score = 0, star = 0;
        std::optional<int> rank;
        int rank_count = 0;
    } infoData;

    // Fields that the message lacks stay as they were.
    template <class Message>
    void addInfoData(const Message& message) {
        if (message.has_theme_id()) infoData.theme_id = message.theme_id();
        if (message.has_score()) infoData.score = message.score();
        if (message.has_star()) infoData.star = message.star();
        if (message.has_rank()) infoData.rank = message.rank();
        if (message.has_rank_count()) infoData.rank_count = message.rank_count();
    }
    const ThemeLeagueRow* readTableData() const;  // nothing on a day without a league
    // From rank 100 on: the player's rank as a percentage of the board, which screens show instead ("top 5%").
    std::optional<int> topShare() const;

    // ---- the judges, by the rules of the edition. The server decides: this is for showing ----
    using Verdict = league::Verdict;
    Verdict getJudgeScore(const FoodData& dish) const;

    enum RewardKind { RANK = 1, STAR };
    std::vector<const LeagueRewardRow*> getRewardData(RewardKind kind) const;

    // ---- the slots, from 1 ----
    struct Placed {
        int menu_id = 0, gird_id = 0;
        int star_nums = 0;
    };
    std::map<int, Placed> markAddFood;

    void addFood(const FoodData& dish, int pos);
    void removeFood(int pos) { markAddFood.erase(pos); }
    void clearAddFood() { markAddFood.clear(); }
    // The slot that holds this dish, or with `gird_id` 0 any dish of the recipe; 0 = none.
    int getAddFoodPos(int menu_id, int gird_id = 0) const;
    bool isAddFood(int menu_id, int gird_id = 0) const { return getAddFoodPos(menu_id, gird_id) != 0; }
    int placedStars() const;
};
inline Shared<DyLeagueModule> DyLeague;
