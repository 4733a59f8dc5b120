#include "app/DataCenter/DyLeague.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/Edition.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/League.h"

const ThemeLeagueRow* DyLeagueModule::readTableData() const {
    return ConfigData->st_theme_league.find(infoData.theme_id);
}

std::optional<int> DyLeagueModule::topShare() const {
    constexpr int firstShared = 100;
    if (infoData.rank < firstShared || infoData.rank_count <= 0) return {};
    return boards::percent(*infoData.rank, infoData.rank_count);
}

DyLeagueModule::Verdict DyLeagueModule::getJudgeScore(const FoodData& dish) const {
    const MenuRow* recipe = ConfigData->st_menu.find(dish.menu_id);
    if (!recipe) return {.score = dish.score};
    return league::judge(readTableData(), *recipe, dish.tastes, dish.score, edition().leagueTakesAnyDish);
}

std::vector<const LeagueRewardRow*> DyLeagueModule::getRewardData(RewardKind kind) const {
    std::vector<const LeagueRewardRow*> bands;
    for (const LeagueRewardRow& band : ConfigData->st_league_reward) {
        if (kind == RANK ? league::isRankBand(band) : league::isStarBand(band)) bands.push_back(&band);
    }
    return bands;
}

void DyLeagueModule::addFood(const FoodData& dish, int pos) {
    markAddFood[pos] = {dish.menu_id, dish.gird_id, getJudgeScore(dish).stars};
}

int DyLeagueModule::getAddFoodPos(int menu_id, int gird_id) const {
    for (const auto& [pos, placed] : markAddFood) {
        if (placed.menu_id == menu_id && (!gird_id || placed.gird_id == gird_id)) return pos;
    }
    return 0;
}

int DyLeagueModule::placedStars() const {
    int stars = 0;
    for (const auto& [pos, placed] : markAddFood) stars += placed.star_nums;
    return stars;
}
