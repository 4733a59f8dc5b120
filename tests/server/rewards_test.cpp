#include "server/rewards.h"

#include "Played.h"
#include "rules/formulas/Recipes.h"
#include "server/world.h"

using namespace testing;

namespace {

struct RewardsOfEdition : Played, WithParamInterface<Country> {
    RewardsOfEdition() : Played({.edition = GetParam()}) {}
};

TEST_P(RewardsOfEdition, ABookHoldsOnlyRecipesThatTheEditionCanShow) {
    constexpr int fineRecipes = 2;
    std::set<int> cuisines;
    server.happen(playerId(), [&](Visit& visit) {
        visit.player.mutable_restaurant()->set_level(15);
        for (int i = 0; i < 3000; ++i) {
            const auto drawn = drawFromPool(visit, fineRecipes);
            for (const MenuRow& recipe : visit.game.tables.st_menu)
                if (drawn.item_id() == recipe.menu_id || drawn.item_id() == recipe.menu_chip_id)
                    cuisines.insert(recipe.cuisine);
        }
    });
    EXPECT_GE(cuisines.size(), 4u);
    EXPECT_EQ(*cuisines.rbegin() > recipes::cuisinesEverywhere, GetParam() == Country::Korea);
}
INSTANTIATE_TEST_SUITE_P(All, RewardsOfEdition, Values(Country::Korea, Country::Japan));

}  // namespace
