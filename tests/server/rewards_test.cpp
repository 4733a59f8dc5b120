#include "server/rewards.h"

#include "Played.h"
#include "app/DataCenter/MailData.h"
#include "app/net/NetEngine.h"
#include "reward.pb.h"
#include "rules/Days.h"
#include "rules/formulas/Kitchen.h"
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

TEST_F(Played, WhatOneHasForEverIsMadeUpForAndABasketHoldsSeveral) {
    constexpr int bestSalt = 850025, basket = 50018;
    const auto lettersWith = [](int prop_id, std::int64_t count) {
        return std::ranges::count_if(MailData->mail_list, [=](const auto& mail) {
            return std::ranges::count(mail.rewards, Reward{RW_PROP, prop_id, count}) > 0;
        });
    };
    for (const int letters : {0, 1}) {
        server.happen(playerId(), [](Visit& visit) { grant(visit, RW_MATERIALS, bestSalt, kitchen::forEver); });
        settle();
        EXPECT_EQ(lettersWith(PROP_PINK_DIAMOND_ID, 280), letters) << "what such an ingredient costs";
    }
    const struct {
        int kind, id, seconds;
        int prop_id, count;
    } prizes[] = {{RW_MATERIALS, bestSalt, 2 * secondsADay, PROP_GOLD_ID, 5000},
                  {RW_ICON, 30001, 7 * secondsADay, PROP_ZELK_COIN_ID, 10},
                  {RW_ICON_RIM, 600102, 1, PROP_ZELK_COIN_ID, 40}};
    for (const auto& prize : prizes) {
        const auto before = lettersWith(prize.prop_id, prize.count);
        server.happen(playerId(), [=](Visit& visit) {
            if (!isOwnedForEver(visit, prize.kind, prize.id)) grant(visit, prize.kind, prize.id, kitchen::forEver);
        });
        settle();
        EXPECT_EQ(lettersWith(prize.prop_id, prize.count), before);
        server.happen(playerId(), [=](Visit& visit) { grant(visit, prize.kind, prize.id, prize.seconds); });
        settle();
        EXPECT_EQ(lettersWith(prize.prop_id, prize.count), before + 1) << prize.id;
    }

    server.happen(playerId(), [=](Visit& visit) {  // everything that a basket may hold, except for one item
        const auto pool = visit.game.tables.st_reward_pool.find(visit.game.tables.st_prop.at(basket).use_value1);
        for (const auto& row : pool | std::views::drop(1)) grant(visit, row.reward_type, row.item_id, kitchen::forEver);
    });
    give(basket, 2);
    wire::CUseProp open;
    open.set_prop_id(basket);
    open.set_num(2);
    const auto secondsOf = [this] {
        std::int64_t sum = 0;
        const save::Player player = record();
        for (const auto& material : player.materials()) sum += std::max(material.num(), 0);
        return sum;
    };
    const auto before = secondsOf();
    NetEngine->sendMessage(open);
    settle();
    EXPECT_GE(secondsOf(), before + 10 * 3 * secondsADay - 10)
        << "ten, each for three days, and none that one has for ever";
}

}  // namespace
