// Keeps accounts of what the owner earns and spends, by source.
#include "Owner.h"

Owner::Purse Owner::purse() {
    constexpr int currencies[] = {PROP_GOLD_ID,       PROP_PINK_DIAMOND_ID, PROP_BLUE_DIAMOND_ID, PROP_ZELK_COIN_ID,
                                  PROP_ADORN_COIN_ID, PROP_FRIEND_POINT,    PROP_AD_COIN};
    Purse purse;
    for (const int id : currencies) purse[id] = owned(id);
    return purse;
}

void Owner::book(const std::string& source, const Purse& before) {
    for (const auto& [id, count] : purse()) {
        const auto change = count - before.at(id);
        (change > 0 ? accounts[source][id].earned : accounts[source][id].spent) += std::abs(change);
    }
}

std::int64_t Owner::goldEarned() const {
    std::int64_t all = 0;
    for (const auto& [source, currencies] : accounts)
        if (const auto gold = currencies.find(PROP_GOLD_ID); gold != currencies.end()) all += gold->second.earned;
    return all;
}

// Prints what an average day earns and spends, by source and currency. Gold comes first, with the source's share of all
// gold earned.
void Owner::writeAccounts(int days) const {
    const std::int64_t all = std::max<std::int64_t>(goldEarned(), 1);
    std::printf("a day brings and takes:\n");
    for (const auto& [source, currencies] : accounts) {
        std::string line;
        for (const auto& [id, sums] : currencies) {
            const PropRow* prop = ConfigData->st_prop.find(id);
            if (!prop || sums.earned + sums.spent < days) continue;
            line += engine::formatted("  {} +{} -{}", prop->name, sums.earned / days, sums.spent / days);
            if (id == PROP_GOLD_ID) line += engine::formatted(" ({}%)", 100 * sums.earned / all);
        }
        if (!line.empty()) std::printf("  %s:%s\n", source.c_str(), line.c_str());
    }
    std::fflush(stdout);
}

// Expects most of the gold to come from the owner's own guests, while he is there and while he is away. Gold that he
// bought with money doesn't count.
void Owner::expectOwnGuestsToEarnMost() {
    const auto gold = accounts["own guests"][PROP_GOLD_ID].earned + accounts["while away"][PROP_GOLD_ID].earned;
    const auto bought = accounts["purchases"][PROP_GOLD_ID].earned;
    EXPECT_GT(2 * gold, goldEarned() - bought) << "the own restaurant is not the best business";
}
