#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "app/Define.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "rules/TableRelations.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/League.h"
#include "rules/formulas/Missions.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Shops.h"
#include "tests/app/DataCenter/Tables.h"

// The tables of any update must fit together. The shipped ones must also make a good game: everything can be won,
// prices are fair, and screens are full. Every complaint names the table, the row by its key, and the column.
class TableRelations : public TablesTest {
protected:
    static void check(bool holds, const char* table, int row, const char* column, int value, const char* what) {
        if (!holds) ADD_FAILURE() << table << " " << row << ", " << column << " " << value << ": " << what;
    }

    static nlohmann::json jsonOf(const std::filesystem::path& file) {
        return nlohmann::json::parse(std::ifstream(file));
    }

    static bool onSale(int shop, int type, int id) {
        for (const auto& goods : ConfigData->st_shop.find(shop))
            if (goods.item_type == type && goods.item_id == id) return true;
        return false;
    }
};

TEST_F(TableRelations, HoldForTheTablesThatShip) { EXPECT_THAT(contradictionsIn(*ConfigData), testing::IsEmpty()); }

TEST_F(TableRelations, DishesEarnMoreThanTheirMaterialsCost) {
    for (const auto& menu : ConfigData->st_menu) {
        int sum = 0, gold = 0;
        for (const int attribute : recipes::attributesOf(menu)) sum += attribute;
        check(menu.a_score == sum, "st_menu", menu.menu_id, "a_score", menu.a_score, "not the sum of the attributes");
        for (const auto& [id, number] : recipes::mainMaterials(menu))
            gold += ConfigData->st_menu_material.at(id).cost * number;
        check(2 * gold <= menu.a_price, "st_menu", menu.menu_id, "a_price", menu.a_price,
              "a plain dish costs more than half its price");
    }
}

// The best that a player can reach: the top level, the finest materials, and four seasonings in the amount that suits.
TEST_F(TableRelations, EveryRecipeCanReachItsBestGrade) {
    constexpr int best_grade = 9;  // no dish can reach the two above
    for (const auto& menu : ConfigData->st_menu) {
        std::vector<recipes::Material> materials;
        for (const auto& [id, number] : recipes::mainMaterials(menu))
            materials.push_back({ConfigData->st_menu_material.find(id + 4), number});
        const auto cook = [&](std::span<const recipes::Seasoning> seasonings) {
            return recipes::develop(menu, 100, materials, seasonings, -5);
        };
        std::multimap<int, recipes::Seasoning, std::greater<>> byScore;
        for (const auto& row : ConfigData->st_menu_material)
            if (row.type == 2 && row.quality == 5)
                if (const auto* suits = ConfigData->st_menu_material_group.find(row.group_id, menu.menu_id)) {
                    const recipes::Seasoning seasoning = {&row, suits->threshold, suits};
                    byScore.emplace(cook({&seasoning, 1}).score, seasoning);
                }
        std::vector<recipes::Seasoning> best;
        for (auto seasoning = byScore.begin(); best.size() < 4; ++seasoning) best.push_back(seasoning->second);
        const auto dish = cook(best);
        check(dish.grade == best_grade, "st_menu", menu.menu_id, "add9_score", menu.add9_score, "out of reach");
        check(cook({}).grade < best_grade, "st_menu", menu.menu_id, "add9_score", menu.add9_score,
              "needs no seasoning");
    }
}

TEST_F(TableRelations, DecorationsCanBeBoughtAndUpgradedAndPetsPaid) {
    for (const auto& row : ConfigData->st_res_furniture) {
        for (const auto& level : ConfigData->st_res_furniture_level.find(row.furniture_id)) {
            const bool known =
                std::set{PROP_GOLD_ID + 0, PROP_PINK_DIAMOND_ID + 0, PROP_BLUE_DIAMOND_ID + 0, PROP_ADORN_COIN_ID + 0}
                    .contains(level.prop_id);
            check(known || level.furniture_lvl == 1, "st_res_furniture", row.furniture_id, "prop_id", level.prop_id,
                  "a shortage of it would be silent");
        }
        check(onSale(Adorn_Type, RW_ADORN, row.furniture_id), "st_res_furniture", row.furniture_id, "furniture_id",
              row.furniture_id, "not in st_shop");
    }
    for (const auto& pet : ConfigData->st_pet)
        check(pets::salary(pet, 100) < ConfigData->st_const_data.number("max_staff_pay"), "st_pet", pet.pet_id,
              "salary_initial", pet.salary_initial, "more than the player can pay");
}

TEST_F(TableRelations, RecruitmentRatesAreThePublishedOnes) {
    std::map<std::pair<int, int>, double> rates;
    for (const auto& row : ConfigData->st_summon_rate) {
        rates[{row.summon_id, row.quality}] += engine::parseNumber(row.rate).value_or(-1000);
    }
    for (const auto& row : ConfigData->st_summon) {
        const int quality = row.rewardpool_id - 1000;
        EXPECT_NEAR((rates[{row.summonpool_id, quality}]), row.weight, 0.02)
            << "st_summon_rate: pool " << row.summonpool_id << ", quality " << quality;
    }
}

TEST_F(TableRelations, ShopsAreFullAndSellWhatIsAskedFor) {
    EXPECT_GE(ConfigData->st_shop.find(Material_Type).size(), 10u);
    EXPECT_GE(ConfigData->st_shop.find(Relish_Type).size(), 10u);

    std::map<int, int> treats;
    for (const auto& prop : ConfigData->st_prop) {
        const bool treat = prop.use_type == 5;
        treats[treat ? prop.use_value1 : 0]++;
        if (treat || prop.config_id == ITEM_DOG_LOYALTY || prop.config_id == ITEM_CAT_LOYALTY)
            check(onSale(Toy_Type, RW_PROP, prop.config_id), "st_prop", prop.config_id, "config_id", prop.config_id,
                  "not in the toy shop of st_shop");
    }
    EXPECT_GE(treats[1], 5) << "st_prop: treats for dogs";
    EXPECT_GE(treats[2], 5) << "st_prop: treats for cats";

    std::set<int> tabs;
    for (const auto& pack : ConfigData->st_mall) {
        if (pack.res_level <= 1 && pack.player_level <= 1) tabs.insert(pack.shop_id);
    }
    EXPECT_EQ(tabs, (std::set{1, 2, 3, 4})) << "st_mall: a tab is empty at first";
    // For each item, the shop's tab to which a player who lacks it is led.
    constexpr int forGold = 1, forPink = 2, forBlue = 3;
    const std::pair<int, int> promised[] = {{forPink, ITEM_SUMMON_TICKET}, {forPink, ITEM_SUMMON_TICKET2},
                                            {forPink, ITEM_SKILL_CAN},     {forPink, ITEM_UNIQUE_SKILL},
                                            {forPink, ITEM_PET_NOTE},      {forPink, PROP_AD_COIN},
                                            {forPink, PROP_ADORN_COIN_ID}, {forBlue, PROP_ADORN_COIN_ID},
                                            {forGold, PROP_AD_COIN},       {forPink, ITEM_DOG_LOYALTY}};
    for (const auto& wanted : promised) {
        const auto sells = [&wanted](const MallRow& pack) { return std::pair(pack.shop_id, pack.item_id1) == wanted; };
        check(std::ranges::any_of(ConfigData->st_mall, sells), "st_mall", wanted.first, "item_id1", wanted.second,
              "not on the tab to which its lack leads");
    }
}

TEST_F(TableRelations, ChaptersHaveGuestsAndTablesForThem) {
    EXPECT_EQ(ConfigData->st_customer_name_index.size(), 14u) << "the figures that there are";
    for (const auto& chapter : ConfigData->st_chapter) {
        for (int people = chapter.customer_num_min; people <= chapter.customer_num_max; ++people) {
            bool seated = false;
            for (const auto& goods : ConfigData->st_shop.find(Adorn_Type)) {
                const auto* table = ConfigData->st_res_furniture.find(goods.item_id);
                seated |= table && table->furniture_type == FURNITURE_TABLE &&
                          goods.res_level <= chapter.res_lv_limit &&
                          table->table_num == decorations::seatsForTeam(people);
            }
            check(seated, "st_chapter", chapter.chapter_id, "res_lv_limit", chapter.res_lv_limit,
                  "no table on sale for its largest teams");
        }
    }
}

TEST_F(TableRelations, TheBestDishSellsAtItsPriceInSomeStreet) {
    std::int64_t dearest = 0, fullest = 0;
    for (const MenuRow& recipe : ConfigData->st_menu)
        for (int grade = 1; grade <= recipes::gradeCount; ++grade)
            dearest = std::max<std::int64_t>(dearest, recipes::priceOf(recipe, grade));
    for (const auto& chapter : ConfigData->st_chapter)
        fullest = std::max<std::int64_t>(fullest, chapter.gold - chapter.gold_flaot);
    EXPECT_GE(fullest, dearest);
}

TEST_F(TableRelations, TheStepsOfTheMainRoadAreNumberedInTheOrderInWhichTheyOpen) {
    std::set<int> places{0};
    for (const auto& step : ConfigData->st_mission) {
        if (step.mission_type != MISSION_TYPE_MAIN) continue;
        const int place = missions::placeOnRoad(step);
        const int before = step.pre_id ? missions::placeOnRoad(ConfigData->st_mission.at(step.pre_id)) : 0;
        check(place > before && places.insert(place).second, "st_mission", step.mission_id, "mission_desc", place,
              "the number of another step, or of a later one");
    }
}

// Furniture can't be raised above the restaurant's level. The first guests bring the restaurant to level 2.
TEST_F(TableRelations, TheMainRoadAsksForNoFurnitureAboveTheLevelThatItHasLedTo) {
    const auto& rows = ConfigData->st_mission;
    for (const auto& mission : rows) {
        const bool isOfFurniture =
            mission.type_id >= missions::TABLES_OF_LEVEL && mission.type_id <= missions::STOVES_OF_LEVEL;
        if (mission.mission_type != MISSION_TYPE_MAIN || !isOfFurniture) continue;
        int reached = 2;
        for (const auto* step = &mission; step; step = rows.find(step->pre_id))
            if (step->type_id == missions::REACH_RESTAURANT_LEVEL) reached = std::max<int>(reached, step->param2);
        check(mission.param1 <= reached, "st_mission", mission.mission_id, "param1", mission.param1,
              "too high by then");
    }
}

TEST_F(TableRelations, TicketsForAMissionComeWithTheOneBeforeIt) {
    for (const auto& mission : ConfigData->st_mission) {
        if (mission.type_id != missions::RECRUIT || !mission.pre_id)
            continue;  // tickets that came earlier may be spent
        const auto gifts = ConfigData->st_reward.find(ConfigData->st_mission.at(mission.pre_id).reward_id);
        const auto tickets = std::ranges::find(gifts, +ITEM_SUMMON_TICKET, &RewardRow::item_id);
        check(tickets != gifts.end() && tickets->number >= mission.param2, "st_mission", mission.mission_id, "param2",
              mission.param2, "the mission before it brings too few tickets");
    }
}

TEST_F(TableRelations, EveryRecipeAndItsChipsCanBeWon) {
    std::map<int, int> won;  // by missions, of each item and recipe
    for (const auto& mission : ConfigData->st_mission)
        for (const auto& row : ConfigData->st_reward.find(mission.reward_id)) won[row.item_id] += row.number;
    for (const auto& menu : ConfigData->st_menu)
        check(won[menu.menu_chip_id] >= menu.cost + (won[menu.menu_id] ? 0 : menu.menu_chip_num), "st_menu",
              menu.menu_id, "menu_chip_id", menu.menu_chip_id, "too few to learn the recipe and cook it");

    std::set<int> onTheRoad = {20002, 20005};  // a new player's
    constexpr int firstMission = 10001, reachLevelEight = 10019;
    for (int mission = firstMission; mission <= reachLevelEight; ++mission) {
        for (const auto& row : ConfigData->st_reward.find(ConfigData->st_mission.find(mission)->reward_id))
            if (row.reward_type == RW_MENU) onTheRoad.insert(row.item_id);
    }
    for (const auto& theme : ConfigData->st_theme_league)
        for (const int recipe : league::slotRecipes(theme))
            check(recipe == 0 || onTheRoad.contains(recipe), "st_theme_league", theme.theme_id, "theme_menu", recipe,
                  "not learned when the league opens");
}

TEST_F(TableRelations, ARecipeBookHoldsNothingBelowItsOwnQuality) {
    const auto& tables = ConfigData;
    for (const auto& pool : jsonOf(PROJECT_ROOT "/res/data/st_reward_pool.json")) {
        for (const auto& book : tables->st_prop) {
            if (book.use_type != RECIPE_BOOK || book.use_value1 != pool["pool_id"]) continue;
            const int id = pool["item_id"];
            const int quality =
                pool["reward_type"] == RW_MENU ? tables->st_menu.at(id).menu_quality : tables->st_prop.at(id).quality;
            check(quality >= book.quality, "st_reward_pool", pool["pool_id"], "item_id", id, "less than the book says");
        }
    }
}

// Everything that a collection shows with a lock can be obtained, and each head icon from where its text says.
TEST_F(TableRelations, AllThatIsShownAsObtainableHasASource) {
    const auto& tables = ConfigData;
    using Item = std::pair<int, int>;
    std::set<Item> byMission, byRecruitment, otherwise;
    const auto add = [&](std::set<Item>& items, int reward_id) {
        for (const auto& row : tables->st_reward.find(reward_id)) items.emplace(row.reward_type, row.item_id);
    };
    for (const auto& row : tables->st_mission) add(byMission, row.reward_id);
    for (const auto& row : tables->st_activity_pay) add(otherwise, row.reward_id);
    for (const auto& row : tables->st_activity_manage_game) add(otherwise, row.reward_id);
    add(otherwise, tables->st_const_data.number("first_pay_reward"));
    for (const auto& goods : tables->st_shop) {
        if (goods.res_level <= Max_CT_Level) otherwise.emplace(goods.item_type, goods.item_id);
    }
    const auto exchanges = jsonOf(PROJECT_ROOT "/server/activity/exchange.json");
    for (const auto& row : exchanges["body"]["rechargeType"]) otherwise.emplace(row["rewardType"], row["rewardID"]);
    for (const auto& row : jsonOf(PROJECT_ROOT "/res/data/st_reward_pool.json")) {
        for (const auto& pool : tables->st_summon) {
            if (pool.weight > 0 && pool.rewardpool_id == row["pool_id"])
                byRecruitment.emplace(row["reward_type"], row["item_id"]);
        }
    }
    const auto canBeHad = [&](Item item) {
        return byMission.contains(item) || byRecruitment.contains(item) || otherwise.contains(item);
    };

    for (const auto& pet : tables->st_pet)
        check(canBeHad({RW_HERO, pet.pet_id}), "st_pet", pet.pet_id, "open", pet.open, "no source");
    for (const auto& skin : tables->st_pet_skin) {
        const Item item{RW_ICON_RIM, skin.skin_id};
        check(skin.way == 0 || (skin.way == 4 ? byRecruitment.contains(item) : canBeHad(item)), "st_pet_skin",
              skin.skin_id, "way", skin.way, "no source");
    }
    for (const auto& head : tables->st_head) {
        const Item item{head.type == 1 ? RW_HERO : head.type == 5 ? RW_ICON_RIM : RW_ICON, head.config_id};
        const auto& source = head.desc == "채용" ? byRecruitment : head.desc == "미션 보상" ? byMission : otherwise;
        check(source.contains(item) || head.config_id == Default_headId, "st_head", head.config_id, "type", head.type,
              "not where its desc says");
    }
    for (const auto& row : tables->st_res_furniture)
        check(canBeHad({RW_ADORN, row.furniture_id}), "st_res_furniture", row.furniture_id, "furniture_id", 0,
              "no source");
    for (const auto& row : tables->st_res_furniture_level)
        check(row.use_lvl <= Max_CT_Level, "st_res_furniture_level", row.furniture_id, "use_lvl", row.use_lvl,
              "too high");
    for (const auto& row : tables->st_res_lv)
        check((row.res_exp > 0) == (row.res_level < Max_CT_Level), "st_res_lv", row.res_level, "res_exp", row.res_exp,
              "only the last level has no next");

    std::string activities;
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_ROOT "/server/activity"))
        activities += jsonOf(file).dump();
    for (const auto& chapter : tables->st_chapter) {
        const bool named =
            activities.find(engine::formatted("\"chapterID\":{}", chapter.chapter_id)) != activities.npos;
        check(chapter.res_lv_limit <= Max_CT_Level && chapter.player_lv_limit <= Max_Role_Level &&
                  (named || !chapter.act),
              "st_chapter", chapter.chapter_id, "act", chapter.act, "never opens");
    }
}

// The lowest price of each item that is sold for one of the given currencies, converted at their rates. For a temporary
// item, it is the price of a second of its use.
class Prices {
public:
    explicit Prices(std::map<int, double> rates) : rates(std::move(rates)) {
        for (const auto& [currency, rate] : this->rates) cheapest[{RW_PROP, currency}] = rate;
        for (const auto& row : ConfigData->st_shop)
            note({row.item_type, row.item_id, row.item_number}, row.price_type, row.price);
        for (const auto& pack : ConfigData->st_mall) {
            const auto items = shops::contents(pack);
            if (items.size() == 1 && !shops::isCard(pack)) note(items[0], shops::currencyOf(pack), pack.price);
        }
    }
    bool knows(const Reward& item) const { return cheapest.contains({item.reward_type, item.item_id}); }
    double of(const Reward& item) const {
        return knows(item) ? cheapest.at({item.reward_type, item.item_id}) * item.number : 0;
    }

private:
    void note(const Reward& item, int currency, int price) {
        if (item.number < 1 || !rates.contains(currency)) return;
        const double each = price * rates.at(currency) / item.number;
        auto& known = cheapest.try_emplace({item.reward_type, item.item_id}, each).first->second;
        known = std::min(known, each);
    }

    std::map<int, double> rates;
    std::map<std::pair<int, int>, double> cheapest;
};

TEST_F(TableRelations, APackIsWorthMoreThanItsPartsAndADiscountIsOne) {
    constexpr int toyBox = 1004;  // for players with gold to spare, so it may cost more than its parts
    const auto worth = [](const Prices& prices, const std::vector<Reward>& items) {
        double sum = 0;
        for (const Reward& item : items) sum += prices.of(item);
        return sum + 0.5;
    };
    for (const auto& pack : ConfigData->st_mall) {
        const int currency = shops::currencyOf(pack);
        const Prices prices(std::map<int, double>{{currency, 1}});
        const auto items = shops::contents(pack);
        const bool inParts = std::ranges::all_of(items, [&](const Reward& item) { return prices.knows(item); });
        check(!inParts || shops::isCard(pack) || pack.gift_id == toyBox || pack.price <= worth(prices, items),
              "st_mall", pack.gift_id, "price", pack.price, "its parts cost less");
    }
    // Converts all prices into gold, at the rates of the packs that are sold for several currencies.
    const Prices inGold({{PROP_GOLD_ID, 1}, {PROP_BLUE_DIAMOND_ID, 2000}, {PROP_PINK_DIAMOND_ID, 10000}});
    const auto offers = jsonOf(PROJECT_ROOT "/server/activity/special_offer.json");
    for (const auto& offer : offers["body"]["rechargeType"]) {
        std::vector<Reward> items;
        for (const auto& item : offer["rewards"]) items.push_back({item["propType"], item["propID"], item["number"]});
        const int price = offer["diamond"], discount = offer["discount"];
        check(price * 10000.0 <= worth(inGold, items) * (100 - discount) / 100, "special_offer", offer["goodsID"],
              "diamond", price, "no such discount");
    }
}

// What the first minutes of the game take for granted.
TEST_F(TableRelations, TheTutorialFindsWhatItShows) {
    const auto goods = [](int furniture_id) {
        for (const auto& row : ConfigData->st_shop.find(Adorn_Type))
            if (row.item_id == furniture_id) return row;
        return ShopRow{};
    };
    for (const int furniture_id : {1010101, 1010501, 1010201, 1010202}) {
        const auto row = goods(furniture_id);
        EXPECT_TRUE(row.price_type == PROP_GOLD_ID && row.res_level <= 2 && row.player_level <= 1) << furniture_id;
    }
    for (const int furniture_id : {1010101, 1010201, 1010202}) {
        const auto upgrade = decorations::upgrade(ConfigData->st_res_furniture_level.find(furniture_id), 1, 1);
        EXPECT_TRUE(upgrade->prop_id == PROP_GOLD_ID && upgrade->restaurantLevel <= 2) << furniture_id;
    }
    // The tutorial's purchases: 13 floor tiles, 15 pieces of wallpaper, a table; then three upgrades.
    const std::int64_t spent = 13 * goods(1010101).price + 15 * goods(1010501).price + goods(1010202).price +
                               decorations::upgrade(ConfigData->st_res_furniture_level.find(1010101), 1, 49)->price;
    EXPECT_LT(spent, ConfigData->st_const_data.number("player_init_gold_coin") / 2);

    const auto chips = ConfigData->st_reward.find(ConfigData->st_mission.find(10001)->reward_id);
    const auto& recipe = *ConfigData->st_menu.find(20002);
    EXPECT_TRUE(chips[0].item_id == recipe.menu_chip_id && chips[0].number >= recipe.chip_cost1 + recipe.cost);
    EXPECT_EQ(recipe.cuisine, 1) << "the recipe book opens there";

    const int leader = pets::leadership(*ConfigData->st_pet.find(6001), 1);
    EXPECT_GE(leader,
              pets::ability(*ConfigData->st_pet.find(6005), 1) + pets::ability(*ConfigData->st_pet.find(6007), 1));
}
