#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "app/Define.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "rules/formulas/Decorations.h"
#include "rules/formulas/League.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Shops.h"
#include "tests/app/DataCenter/Tables.h"

// The tables name each other's rows, and screens count on more than a single table can say. Every complaint names the
// table, the row by its key, and the column.
class TableRelations : public TablesTest {
protected:
    static void check(bool holds, const char* table, int row, const char* column, int value, const char* what) {
        if (!holds) ADD_FAILURE() << table << " " << row << ", " << column << " " << value << ": " << what;
    }

    static bool itemExists(int type, int id) {
        switch (type) {
            case RW_HERO:
                return ConfigData->st_pet.find(id);
            case RW_MENU:
                return ConfigData->st_menu.find(id);
            case RW_ADORN:
                return ConfigData->st_res_furniture.find(id);
            case RW_PROP:
                return ConfigData->st_prop.find(id);
            case RW_ICON:
                return ConfigData->st_head.find(id);
            case RW_MATERIALS:
                return ConfigData->st_menu_material.find(id);
            case RW_ICON_RIM:
                return ConfigData->st_pet_skin.find(pets::petOfSkin(id), id);
            default:
                return false;
        }
    }

    static void checkReward(const char* table, int row, const char* column, int reward_id) {
        check(!ConfigData->st_reward.find(reward_id).empty(), table, row, column, reward_id, "no such reward group");
    }

    static void checkProp(const char* table, int row, const char* column, int prop_id) {
        check(ConfigData->st_prop.find(prop_id), table, row, column, prop_id, "no such prop");
    }

    // Readers count or step from 1.
    template <class Table>
    static void checkGapless(const char* table, const Table& rows) {
        EXPECT_EQ(rows.countFromOne(), static_cast<int>(rows.size())) << table << ": the keys have a gap";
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

TEST_F(TableRelations, KeysRunWithoutGaps) {
    checkGapless("st_res_lv", ConfigData->st_res_lv);
    checkGapless("st_player_lv", ConfigData->st_player_lv);
    checkGapless("st_menu_lv", ConfigData->st_menu_lv);
    checkGapless("st_pet_exp", ConfigData->st_pet_exp);
    checkGapless("st_league_rank", ConfigData->st_league_rank);
    checkGapless("st_crossmap_tip", ConfigData->st_crossmap_tip);
    EXPECT_EQ(ConfigData->st_res_lv.size(), static_cast<std::size_t>(Max_CT_Level));
    EXPECT_EQ(ConfigData->st_player_lv.size(), static_cast<std::size_t>(Max_Role_Level));
    EXPECT_EQ(ConfigData->st_pay.countFromOne(), 6) << "the diamond products";

    const auto checkPositions = [](const char* table, const auto& rows) {
        for (int position = 0; const auto& row : rows) {
            ++position;
            check(row.config_id == position, table, position, "config_id", row.config_id, "not its position");
        }
    };
    checkPositions("st_note", ConfigData->st_note_skill);
    checkPositions("st_activity_pay", ConfigData->st_activity_pay);
    checkPositions("st_player_name", ConfigData->st_player_name);
    checkPositions("st_activity_manage_game", ConfigData->st_activity_manage_game);
}

TEST_F(TableRelations, RewardsGiveWhatExists) {
    for (const auto& row : ConfigData->st_reward) {
        check(itemExists(row.reward_type, row.item_id), "st_reward", row.reward_id, "item_id", row.item_id,
              "no such item");
        const bool timed = row.reward_type == RW_ICON || row.reward_type == RW_MATERIALS;
        check(row.number > 0 || (timed && row.number == -1), "st_reward", row.reward_id, "number", row.number,
              "nothing");
    }
    for (const auto& row : ConfigData->st_mission)
        checkReward("st_mission", row.mission_id, "reward_id", row.reward_id);
    for (const auto& row : ConfigData->st_league_reward)
        checkReward("st_league_reward", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : ConfigData->st_league_rank)
        checkReward("st_league_rank", row.grade_id, "grade_reward", row.grade_reward);
    for (const auto& row : ConfigData->st_activity_manage_game)
        checkReward("st_activity_manage_game", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : ConfigData->st_activity_pay)
        checkReward("st_activity_pay", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : ConfigData->st_pay)
        if (row.reward_id != 0 || row.base_diamond == 0)
            checkReward("st_pay", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : ConfigData->st_sign) {
        check(itemExists(row.reward_type, row.reward_id), "st_sign", row.day, "reward_id", row.reward_id,
              "no such item");
        if (row.day >= 25) checkReward("st_sign", row.day, "full_reward", row.full_reward);
    }
    for (const auto& row : ConfigData->st_sign_in)
        check(itemExists(row.reward_type, row.reward_id), "st_sign_in", row.day, "reward_id", row.reward_id,
              "no such item");
    for (const char* constant : {"ad_reward_id", "first_pay_reward", "new_player_reward", "rank_reward_ID"})
        checkReward("st_const_data", 0, constant, ConfigData->st_const_data.number(constant));
}

TEST_F(TableRelations, RecipesCanBeCooked) {
    for (const auto& menu : ConfigData->st_menu) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_menu", menu.menu_id, column, value, what);
        };
        int sum = 0;
        for (const int attribute : recipes::attributesOf(menu)) sum += attribute;
        wrong(menu.a_score == sum, "a_score", menu.a_score, "not the sum of the attributes");
        for (int grade = 2; grade <= recipes::gradeCount; ++grade)
            wrong(recipes::lowestScore(menu, grade) > recipes::lowestScore(menu, grade - 1), "score of grade", grade,
                  "not above the grade below");

        int gold = 0;
        const auto materials = recipes::mainMaterials(menu);
        wrong(!materials.empty() && materials.size() <= 4, "prop1", materials.size(),
              "one to four materials are shown");
        for (const auto& [id, number] : materials) {
            const auto* material = ConfigData->st_menu_material.find(id);
            wrong(material && material->type == 1 && material->quality == 1, "prop1..8", id, "no basic main material");
            wrong(number > 0, "prop1..8_num", number, "of nothing");
            if (material) gold += material->cost * number;
        }
        wrong(2 * gold <= menu.a_price, "a_price", menu.a_price, "a plain dish costs more than half its price");
        checkProp("st_menu", menu.menu_id, "menu_chip_id", menu.menu_chip_id);
        for (const auto& other : ConfigData->st_menu)
            wrong(other.cuisine != menu.cuisine || other.cuisine_name == menu.cuisine_name, "cuisine", menu.cuisine,
                  "has two names");
    }
    for (int cuisine = 1; cuisine <= 5; ++cuisine)
        EXPECT_TRUE(std::any_of(ConfigData->st_menu.begin(), ConfigData->st_menu.end(),
                                [&](const auto& menu) { return menu.cuisine == cuisine; }))
            << "st_menu: an empty tab, cuisine " << cuisine;
}

TEST_F(TableRelations, MaterialsComeInFiveQualitiesAndSuitRecipes) {
    for (const auto& row : ConfigData->st_menu_material) {
        for (int quality = 1; quality <= 5; ++quality) {
            const int id = row.config_id - row.quality + quality;
            const auto* sibling = ConfigData->st_menu_material.find(id);
            check(sibling && sibling->quality == quality && sibling->group_id == row.group_id, "st_menu_material",
                  row.config_id, "config_id", id, "a quality of its group is missing");
        }
        if (row.type == 2 && row.quality == 1)
            for (const auto& menu : ConfigData->st_menu)
                check(ConfigData->st_menu_material_group.find(row.group_id, menu.menu_id), "st_menu_material_group",
                      row.group_id, "menu_id", menu.menu_id, "no row for this recipe");
    }
}

// The best a player can do at last: the top level, the finest materials, and four seasonings in the amount that suits.
TEST_F(TableRelations, EveryRecipeCanReachItsBestGrade) {
    constexpr int best_grade = 9;  // the two above have no dishes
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

TEST_F(TableRelations, DecorationsCanBePlacedUpgradedAndBought) {
    using Size = std::pair<int, int>;
    const std::map<int, std::set<Size>> sizes = {
        {FURNITURE_FLOOR, {{1, 1}}},
        {FURNITURE_TABLE, {{1, 2}, {1, 4}, {2, 4}, {4, 4}}},
        {FURNITURE_CHECKOUT, {{2, 2}}},
        {FURNITURE_STOVE, {{1, 3}, {2, 3}, {3, 3}}},
        {FURNITURE_WALLPAPER, {{1, 1}}},
        {FURNITURE_WALL_ORNAMENT, {{1, 1}, {2, 1}, {3, 1}}},
        {FURNITURE_FLOOR_ORNAMENT, {{1, 1}, {1, 2}, {1, 3}, {2, 2}, {2, 3}, {3, 3}, {3, 4}, {3, 5}, {4, 4}, {5, 5}}},
        {FURNITURE_DOOR, {{1, 1}}},
    };
    const std::map<Size, int> seats = {{{1, 2}, 1}, {{1, 4}, 2}, {{2, 4}, 4}, {{4, 4}, 8}};
    for (const auto& row : ConfigData->st_res_furniture) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_res_furniture", row.furniture_id, column, value, what);
        };
        const Size size = {row.furniture_wide, row.furniture_long};
        wrong(sizes.at(row.furniture_type).contains(size), "furniture_wide", row.furniture_wide,
              "no template of this size");
        if (row.furniture_type == FURNITURE_TABLE)
            wrong(seats.at(size) == row.table_num, "table_num", row.table_num, "seats do not match the size");
        if (row.furniture_type == FURNITURE_STOVE)
            wrong(row.table_num == row.furniture_wide, "table_num", row.table_num, "size does not match the cells");
        wrong(!ConfigData->st_res_theme.find(row.theme_type).empty(), "theme_type", row.theme_type, "no such set");

        const auto levels = ConfigData->st_res_furniture_level.find(row.furniture_id);
        wrong(levels.size() == 15 && levels.back().furniture_lvl == 15, "levels", levels.size(), "not 1 to 15");
        for (const auto& level : levels) {
            const bool known =
                std::set{PROP_GOLD_ID + 0, PROP_PINK_DIAMOND_ID + 0, PROP_BLUE_DIAMOND_ID + 0, PROP_ADORN_COIN_ID + 0}
                    .contains(level.prop_id);
            wrong(known || level.furniture_lvl == 1, "prop_id", level.prop_id, "a shortage of it would be silent");
        }

        wrong(onSale(Adorn_Type, RW_ADORN, row.furniture_id), "furniture_id", row.furniture_id, "not in st_shop");
    }
    for (const auto& goods : ConfigData->st_shop.find(Adorn_Type))
        check(std::set{1, 2, 7}.contains(goods.price_type), "st_shop", goods.goods_id, "price_type", goods.price_type,
              "the decoration shop does not take it");
}

TEST_F(TableRelations, PetsAreComplete) {
    std::set<std::pair<int, int>> faces;
    for (const auto& row : ConfigData->st_pet_face) {
        check(ConfigData->st_pet.find(row.pet_id), "st_pet_face", row.pet_id, "pet_id", row.pet_id, "no such pet");
        if (row.favour == 0 && row.weight > 0) faces.emplace(row.pet_id, row.position);
    }
    const std::map<int, std::vector<int>> dialogue = {{1, {1, 2}}, {2, {1, 2}}, {3, {1, 2}}, {4, {1, 2, 3}}, {5, {0}}};
    for (const auto& pet : ConfigData->st_pet) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_pet", pet.pet_id, column, value, what);
        };
        wrong(ConfigData->st_pet_skin.find(pet.pet_id, pet.pet_id), "pet_id", pet.pet_id,
              "no base skin in st_pet_skin");
        wrong(ConfigData->st_head.find(pet.pet_id), "pet_id", pet.pet_id, "no icon in st_head");
        wrong(pet.ability_grow > 0, "ability_grow", pet.ability_grow, "is a divisor");
        wrong(pets::salary(pet, 100) < ConfigData->st_const_data.number("max_staff_pay"), "salary_initial",
              pet.salary_initial, "more than the player can pay");
        for (const auto& skill : pets::uniqueSkills(pet)) {
            wrong(ConfigData->st_skill.find(skill.skill_id), "unique_skill", skill.skill_id, "no such skill");
            checkProp("st_pet", pet.pet_id, "activate_prop", skill.prop_id);
        }
        for (int position = 1; position <= 6; ++position)
            wrong(faces.contains({pet.pet_id, position}), "position", position, "no first reaction in st_pet_face");
        for (const auto& [condition, values] : dialogue)
            for (const int value : values)
                wrong(!ConfigData->st_pet_dialogue.find(pet.pet_id, condition, value).empty(), "condition", condition,
                      "a line is missing in st_pet_dialogue");
    }
    for (const auto& skin : ConfigData->st_pet_skin) {
        check(ConfigData->st_pet.find(skin.config_id) && pets::petOfSkin(skin.skin_id) == skin.config_id, "st_pet_skin",
              skin.skin_id, "config_id", skin.config_id, "not its pet");
        check(!ConfigData->st_pet_dialogue.find(skin.skin_id, 5, 0).empty(), "st_pet_skin", skin.skin_id, "skin_id",
              skin.skin_id, "no introduction in st_pet_dialogue");
        const auto* goods = ConfigData->st_shop.find(Skin_Type, skin.skin_id);
        check((skin.way == 1) == (goods != nullptr), "st_pet_skin", skin.skin_id, "way", skin.way,
              "differs from st_shop");
        if (goods)
            check(goods->price == skin.skin_price && goods->item_id == skin.skin_id, "st_shop", skin.skin_id, "price",
                  goods->price, "differs from st_pet_skin");
    }
    for (const auto& note : ConfigData->st_note_skill) {
        check(ConfigData->st_pet.find(note.pet_id), "st_note", note.config_id, "pet_id", note.pet_id, "no such pet");
        checkProp("st_note", note.config_id, "prop_id", note.prop_id);
        if (note.effect1 == effects::CHEAPER_MATERIAL)
            check(ConfigData->st_menu_material.find(note.effect2), "st_note", note.config_id, "effect2", note.effect2,
                  "no such material");
    }
}

TEST_F(TableRelations, RecruitmentRatesAreThePublishedOnes) {
    std::map<std::pair<int, int>, double> rates;
    for (const auto& row : ConfigData->st_summon_rate) {
        const auto* pet = ConfigData->st_pet.find(pets::petOfSkin(row.pet_id));
        check(pet && pet->quality == row.quality, "st_summon_rate", row.summon_id, "pet_id", row.pet_id,
              "no pet of this quality");
        rates[{row.summon_id, row.quality}] += engine::parseNumber(row.rate).value_or(-1000);
    }
    for (const auto& row : ConfigData->st_summon) {
        checkProp("st_summon", row.summonpool_id, "prop1", row.prop1);
        const int quality = row.rewardpool_id - 1000;
        EXPECT_NEAR((rates[{row.summonpool_id, quality}]), row.weight, 0.02)
            << "st_summon_rate: pool " << row.summonpool_id << ", quality " << quality;
    }
}

TEST_F(TableRelations, ShopsSellWhatExists) {
    for (const auto& goods : ConfigData->st_shop) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_shop", goods.goods_id, column, value, what);
        };
        wrong(itemExists(goods.item_type, goods.item_id), "item_id", goods.item_id, "no such item");
        wrong(goods.price_type >= PROP_GOLD_ID && goods.price_type <= PROP_AD_COIN, "price_type", goods.price_type,
              "no currency");
        wrong(goods.price > 0 && goods.times > 0, "price", goods.price, "cannot be bought");
        if (goods.shop_id >= Material_Type)
            if (const auto* material = ConfigData->st_menu_material.find(goods.item_id))
                wrong(material->quality > 1 && material->type == goods.shop_id - Toy_Type - 1, "item_id", goods.item_id,
                      "owned for ever by everybody, or of the other market");
    }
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
        for (const auto& item : shops::contents(pack))
            check(itemExists(item.reward_type, item.item_id) && item.number > 0, "st_mall", pack.gift_id, "item_id",
                  item.item_id, "no such item");
        check(shops::isCard(pack) == (pack.gift_id == 3001 || pack.gift_id == 3002), "st_mall", pack.gift_id,
              "dailyItem_type1", pack.dailyItem_type1, "only the month card and the week card are counted down");
    }
    EXPECT_EQ(tabs, (std::set{1, 2, 3, 4})) << "st_mall: a tab is empty at first";
    // Who lacks one of these is led to that tab.
    constexpr int forGold = 1, forPink = 2, forBlue = 3;
    const std::pair<int, int> promised[] = {
        {forPink, ITEM_SUMMON_TICKET}, {forPink, ITEM_SUMMON_TICKET2}, {forPink, ITEM_SKILL_CAN},
        {forPink, ITEM_UNIQUE_SKILL},  {forPink, ITEM_PET_NOTE},       {forPink, PROP_AD_COIN},
        {forPink, PROP_ADORN_COIN_ID}, {forBlue, PROP_ADORN_COIN_ID},  {forGold, PROP_AD_COIN}};
    for (const auto& wanted : promised) {
        const auto sells = [&wanted](const MallRow& pack) { return std::pair(pack.shop_id, pack.item_id1) == wanted; };
        check(std::ranges::any_of(ConfigData->st_mall, sells), "st_mall", wanted.first, "item_id1", wanted.second,
              "not on the tab to which its lack leads");
    }
    for (const auto& advert : ConfigData->st_ad) checkProp("st_ad", advert.config_id, "prop_id", advert.prop_id);
}

TEST_F(TableRelations, GuestsHaveNamesAndOpinions) {
    const std::map<int, std::vector<int>> conditions = {{1, {2}},
                                                        {2, {1, 2}},
                                                        {3, {1, 2}},
                                                        {4, {1, 2}},
                                                        {5, {1, 2}},
                                                        {6, {9, 10, 11, 12, 15, 16, 17, 18, 19, 20, 21}},
                                                        {7, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}}};
    EXPECT_EQ(ConfigData->st_customer_name_index.size(), 14u);
    for (const auto& names : ConfigData->st_customer_name_index)
        for (const auto& [type, outcomes] : conditions)
            for (const int outcome : outcomes)
                check(!ConfigData->st_customer_comment.find(names[0].customer_id, type, outcome).empty(),
                      "st_customer_comment", names[0].customer_id, "comment_condition", 100 * type + outcome,
                      "nothing to say (type and condition)");
}

TEST_F(TableRelations, ChaptersHaveGuestsAndTablesForThem) {
    for (const auto& chapter : ConfigData->st_chapter) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_chapter", chapter.chapter_id, column, value, what);
        };
        for (const int type : {chapter.customer_type1, chapter.customer_type2, chapter.customer_type3,
                               chapter.customer_type4, chapter.customer_type5})
            wrong(ConfigData->st_customer.find(type), "customer_type", type, "no such type");
        for (const auto& range : tasteRanges(chapter)) wrong(range.min <= range.max, "taste", range.min, "no range");
        wrong(chapter.customer_num_min >= 1 && chapter.customer_num_min <= chapter.customer_num_max &&
                  chapter.customer_num_max <= 8,
              "customer_num_max", chapter.customer_num_max, "no team of this size");

        for (int people = chapter.customer_num_min; people <= chapter.customer_num_max; ++people) {
            bool seated = false;
            for (const auto& goods : ConfigData->st_shop.find(Adorn_Type)) {
                const auto* table = ConfigData->st_res_furniture.find(goods.item_id);
                seated |= table && table->furniture_type == FURNITURE_TABLE &&
                          goods.res_level <= chapter.res_lv_limit &&
                          table->table_num == decorations::seatsForTeam(people);
            }
            wrong(seated, "res_lv_limit", chapter.res_lv_limit, "no table on sale for its largest teams");
        }
    }
    for (int id = 1; id <= 10; ++id) EXPECT_TRUE(ConfigData->st_chapter.find(id)) << "st_chapter " << id;
}

TEST_F(TableRelations, StoriesCanBeToldToTheirEnd) {
    std::map<int, int> lines;
    for (const auto& row : ConfigData->st_story)
        check(row.story1_id == ++lines[row.story_id], "st_story", row.story_id, "story1_id", row.story1_id,
              "not the next line");
    for (const auto& row : ConfigData->st_story) {
        for (const int next : {row.story2_goto1, row.story2_goto2, row.story2_goto3})
            check(next == 0 || lines.contains(next), "st_story", row.story_id, "story2_goto", next, "no such story");
        check(row.active_chapter == 0 || ConfigData->st_chapter.find(row.active_chapter), "st_story", row.story_id,
              "active_chapter", row.active_chapter, "no such chapter");
        const bool pet = row.character_id > 1 && (row.character_id < 5001 || row.character_id > 5999);
        check(!pet || ConfigData->st_pet.find(row.character_id), "st_story", row.story_id, "character_id",
              row.character_id, "no such pet");
        check(row.character_id < 5001 || pet || !ConfigData->st_customer_name.find(row.character_id).empty(),
              "st_story", row.story_id, "character_id", row.character_id, "no such guest");
    }
    for (const auto& row : ConfigData->st_pet_story)
        check(lines.contains(row.story_id), "st_pet_story", row.pet_id, "story_id", row.story_id, "no such story");
    EXPECT_TRUE(lines.contains(1000) && lines.contains(1001)) << "st_story: the opening";
}

TEST_F(TableRelations, MissionsCanBeDone) {
    std::map<std::string, int> groups;
    std::set<int> groupIds;
    for (const auto& mission : ConfigData->st_mission) {
        const auto wrong = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_mission", mission.mission_id, column, value, what);
        };
        wrong(mission.param2 > 0, "param2", mission.param2, "no target");
        wrong(mission.pre_id == 0 || ConfigData->st_mission.find(mission.pre_id), "pre_id", mission.pre_id,
              "no such one");
        if (mission.goto_ == 9)
            wrong(ConfigData->st_menu.find(mission.param2), "param2", mission.param2, "no such recipe");
        if (mission.type_id == 13 && mission.pre_id) {  // tickets that came earlier may be spent
            const auto gifts = ConfigData->st_reward.find(ConfigData->st_mission.at(mission.pre_id).reward_id);
            const auto tickets = std::ranges::find(gifts, +ITEM_SUMMON_TICKET, &RewardRow::item_id);
            wrong(tickets != gifts.end() && tickets->number >= mission.param2, "param2", mission.param2,
                  "the mission before it brings too few tickets");
        }
        if (mission.type_id == 19)
            wrong(ConfigData->st_menu.find(mission.param1), "param1", mission.param1, "no such recipe");
        wrong(std::set{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 100, 102}.contains(mission.goto_), "goto", mission.goto_,
              "no screen to jump to");
        if (mission.group_name == "0") continue;
        const auto [group, first] = groups.emplace(mission.group_name, mission.group_id);
        wrong(group->second == mission.group_id, "group_id", mission.group_id, "its group_name has another one");
        if (first) wrong(groupIds.insert(mission.group_id).second, "group_id", mission.group_id, "has two names");
    }
    const auto* season = ConfigData->st_mission.find(ConfigData->st_const_data.number("rank_mission_ID"));
    ASSERT_TRUE(season) << "st_mission: the season's reward";
    EXPECT_TRUE(season->mission_type == MISSION_TYPE_SEVEN || season->mission_type == MISSION_TYPE_ECHIE);
}

TEST_F(TableRelations, LeagueThemesAskForRecipesThatExist) {
    for (const auto& theme : ConfigData->st_theme_league)
        for (const int recipe : league::slotRecipes(theme))
            check(recipe == 0 || ConfigData->st_menu.find(recipe), "st_theme_league", theme.theme_id, "theme_menu",
                  recipe, "no such recipe");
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

// Whatever a collection lists with a lock can be had, and a head icon where its text says.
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

// Items by what one of them costs at least, or a second of its use, where it is sold for one of these currencies.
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
    constexpr int toyBox = 1004;  // for whoever has more gold than wishes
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
    // In gold, as the packs have it that are sold for several currencies.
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
