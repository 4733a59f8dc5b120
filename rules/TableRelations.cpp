#include "rules/TableRelations.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "rules/Ids.h"
#include "rules/formulas/Customers.h"
#include "rules/formulas/League.h"
#include "rules/formulas/Missions.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "rules/formulas/Shops.h"
#include "rules/formulas/SignIn.h"
#include "rules/formulas/Stories.h"
#include "rules/formulas/Tastes.h"

namespace {

constexpr int mostPlaces = 100;  // for staff and dishes
constexpr int diamondProducts = 6;

class Relations {
public:
    explicit Relations(const GameTables& tables) : tables(tables) {}

    std::vector<std::string> contradictions() {
        checkKeys();
        checkRewards();
        checkRecipes();
        checkMaterials();
        checkDecorations();
        checkPets();
        checkRecruitment();
        checkShops();
        checkGuests();
        checkStories();
        checkMissions();
        return std::move(found);
    }

private:
    void checkKeys();
    void checkRewards();
    void checkRecipes();
    void checkMaterials();
    void checkDecorations();
    void checkPets();
    void checkRecruitment();
    void checkShops();
    void checkGuests();
    void checkStories();
    void checkMissions();

    void check(bool holds, const char* table, int row, const char* column, int value, const char* what) {
        if (holds) return;
        found.push_back(std::string(table) + " " + std::to_string(row) + ", " + column + " " + std::to_string(value) +
                        ": " + what);
    }
    void checkReward(const char* table, int row, const char* column, int reward_id) {
        check(!tables.st_reward.find(reward_id).empty(), table, row, column, reward_id, "no such reward group");
    }
    void checkProp(const char* table, int row, const char* column, int prop_id) {
        check(tables.st_prop.find(prop_id), table, row, column, prop_id, "no such prop");
    }
    bool itemExists(int type, int id) const;

    const GameTables& tables;
    std::vector<std::string> found;
};

bool Relations::itemExists(int type, int id) const {
    switch (type) {
        case RW_HERO:
            return tables.st_pet.find(id);
        case RW_MENU:
            return tables.st_menu.find(id);
        case RW_ADORN:
            return tables.st_res_furniture.find(id);
        case RW_PROP:
            return tables.st_prop.find(id);
        case RW_ICON:
            return tables.st_head.find(id);
        case RW_MATERIALS:
            return tables.st_menu_material.find(id);
        case RW_ICON_RIM:
            return tables.st_pet_skin.find(pets::petOfSkin(id), id);
        default:
            return false;
    }
}

void Relations::checkKeys() {
    // Checks that a table has rows, and that its keys run from 1 without a gap. The code that reads these tables relies
    // on both.
    const auto checkLevels = [&](const char* table, const auto& rows) {
        check(!rows.empty() && rows.countFromOne() == static_cast<int>(rows.size()), table, rows.countFromOne() + 1,
              "rows", static_cast<int>(rows.size()), "the keys have a gap");
    };
    checkLevels("st_res_lv", tables.st_res_lv);
    checkLevels("st_player_lv", tables.st_player_lv);
    checkLevels("st_menu_lv", tables.st_menu_lv);
    checkLevels("st_pet_exp", tables.st_pet_exp);
    checkLevels("st_league_rank", tables.st_league_rank);
    checkLevels("st_crossmap_tip", tables.st_crossmap_tip);
    check(tables.st_res_lv.size() == Max_CT_Level, "st_res_lv", Max_CT_Level, "res_level", Max_CT_Level,
          "is the last level");
    check(tables.st_player_lv.size() == Max_Role_Level, "st_player_lv", Max_Role_Level, "player_level", Max_Role_Level,
          "is the last level");
    check(tables.st_pay.countFromOne() == diamondProducts, "st_pay", diamondProducts, "config_id", diamondProducts,
          "is the last of the diamond products");
    for (const auto& row : tables.st_res_lv) {
        const auto& last = tables.st_res_lv.back();
        for (const auto& [column, places, most] : {std::tuple("employee_max", row.employee_max, last.employee_max),
                                                   std::tuple("menu_max", row.menu_max, last.menu_max)})
            check(places > 0 && places <= std::min(most, mostPlaces), "st_res_lv", row.res_level, column, places,
                  "no such number of places, or more than at the last level");
    }

    const auto checkPositions = [&](const char* table, const auto& rows) {
        check(rows.size() > 0, table, 1, "rows", 0, "is empty");
        for (int position = 0; const auto& row : rows) {
            ++position;
            check(row.config_id == position, table, position, "config_id", row.config_id, "not its position");
        }
    };
    checkPositions("st_note", tables.st_note_skill);
    checkPositions("st_activity_pay", tables.st_activity_pay);
    checkPositions("st_player_name", tables.st_player_name);
    checkPositions("st_activity_manage_game", tables.st_activity_manage_game);
}

void Relations::checkRewards() {
    for (const auto& row : tables.st_reward) {
        check(itemExists(row.reward_type, row.item_id), "st_reward", row.reward_id, "item_id", row.item_id,
              "no such item");
        const bool timed = row.reward_type == RW_ICON || row.reward_type == RW_MATERIALS;
        check(row.number > 0 || (timed && row.number == -1), "st_reward", row.reward_id, "number", row.number,
              "nothing");
    }
    for (const auto& row : tables.st_mission) checkReward("st_mission", row.mission_id, "reward_id", row.reward_id);
    for (const auto& row : tables.st_league_reward)
        checkReward("st_league_reward", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : tables.st_league_rank)
        checkReward("st_league_rank", row.grade_id, "grade_reward", row.grade_reward);
    for (const auto& row : tables.st_activity_manage_game)
        checkReward("st_activity_manage_game", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : tables.st_activity_pay)
        checkReward("st_activity_pay", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : tables.st_pay)
        if (row.reward_id != 0 || row.base_diamond == 0)
            checkReward("st_pay", row.config_id, "reward_id", row.reward_id);
    for (const auto& row : tables.st_sign) {
        check(itemExists(row.reward_type, row.reward_id), "st_sign", row.day, "reward_id", row.reward_id,
              "no such item");
        if (row.day >= signin::fullRewardDays) checkReward("st_sign", row.day, "full_reward", row.full_reward);
    }
    for (const auto& row : tables.st_sign_in)
        check(itemExists(row.reward_type, row.reward_id), "st_sign_in", row.day, "reward_id", row.reward_id,
              "no such item");
    for (const char* constant : {"ad_reward_id", "first_pay_reward", "new_player_reward", "rank_reward_ID"})
        checkReward("st_const_data", 0, constant, tables.st_const_data.number(constant));
}

void Relations::checkRecipes() {
    for (const auto& menu : tables.st_menu) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_menu", menu.menu_id, column, value, what);
        };
        for (int grade = 2; grade <= recipes::gradeCount; ++grade)
            expect(recipes::lowestScore(menu, grade) > recipes::lowestScore(menu, grade - 1), "score of grade", grade,
                   "not above the grade below");
        const auto materials = recipes::mainMaterials(menu);
        expect(!materials.empty() && materials.size() <= 4, "prop1", static_cast<int>(materials.size()),
               "one to four materials are shown");
        for (const auto& [id, number] : materials) {
            const auto* material = tables.st_menu_material.find(id);
            expect(material && material->type == 1 && material->quality == 1, "prop1..8", id, "no basic main material");
            expect(number > 0, "prop1..8_num", number, "of nothing");
        }
        checkProp("st_menu", menu.menu_id, "menu_chip_id", menu.menu_chip_id);
        for (const auto& other : tables.st_menu)
            expect(other.cuisine != menu.cuisine || other.cuisine_name == menu.cuisine_name, "cuisine", menu.cuisine,
                   "has two names");
    }
    for (int cuisine = 1; cuisine <= recipes::cuisinesEverywhere; ++cuisine)
        check(std::ranges::find(tables.st_menu, cuisine, &MenuRow::cuisine) != tables.st_menu.end(), "st_menu", 0,
              "cuisine", cuisine, "an empty tab");
    for (const auto& theme : tables.st_theme_league)
        for (const int recipe : league::slotRecipes(theme))
            check(recipe == 0 || tables.st_menu.find(recipe), "st_theme_league", theme.theme_id, "theme_menu", recipe,
                  "no such recipe");
}

// Each material must exist in five qualities. For each seasoning and recipe there must be a row that says how well they
// go together.
void Relations::checkMaterials() {
    for (const auto& row : tables.st_menu_material) {
        for (int quality = 1; quality <= 5; ++quality) {
            const int id = row.config_id - row.quality + quality;
            const auto* sibling = tables.st_menu_material.find(id);
            check(sibling && sibling->quality == quality && sibling->group_id == row.group_id, "st_menu_material",
                  row.config_id, "config_id", id, "a quality of its group is missing");
        }
        if (row.type == 2 && row.quality == 1)
            for (const auto& menu : tables.st_menu)
                check(tables.st_menu_material_group.find(row.group_id, menu.menu_id), "st_menu_material_group",
                      row.group_id, "menu_id", menu.menu_id, "no row for this recipe");
    }
}

void Relations::checkDecorations() {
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
    for (const auto& row : tables.st_res_furniture) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_res_furniture", row.furniture_id, column, value, what);
        };
        const Size size = {row.furniture_wide, row.furniture_long};
        const auto known = sizes.find(row.furniture_type);
        expect(known != sizes.end() && known->second.contains(size), "furniture_wide", row.furniture_wide,
               "no template of this size");
        if (row.furniture_type == FURNITURE_TABLE)
            expect(seats.contains(size) && seats.at(size) == row.table_num, "table_num", row.table_num,
                   "seats do not match the size");
        if (row.furniture_type == FURNITURE_STOVE)
            expect(row.table_num == row.furniture_wide, "table_num", row.table_num, "size does not match the cells");
        expect(!tables.st_res_theme.find(row.theme_type).empty(), "theme_type", row.theme_type, "no such set");
        const auto levels = tables.st_res_furniture_level.find(row.furniture_id);
        expect(levels.size() == 15 && levels.back().furniture_lvl == 15, "levels", static_cast<int>(levels.size()),
               "not 1 to 15");
    }
    for (const auto& goods : tables.st_shop.find(Adorn_Type))
        check(std::set<int>{PROP_GOLD_ID, PROP_PINK_DIAMOND_ID, PROP_ADORN_COIN_ID}.contains(goods.price_type),
              "st_shop", goods.goods_id, "price_type", goods.price_type, "the decoration shop does not take it");
}

void Relations::checkPets() {
    std::set<std::pair<int, int>> faces;
    for (const auto& row : tables.st_pet_face) {
        check(tables.st_pet.find(row.pet_id), "st_pet_face", row.pet_id, "pet_id", row.pet_id, "no such pet");
        if (row.favour == 0 && row.weight > 0) faces.emplace(row.pet_id, row.position);
    }
    const std::map<int, std::vector<int>> dialogue = {{1, {1, 2}}, {2, {1, 2}}, {3, {1, 2}}, {4, {1, 2, 3}}, {5, {0}}};
    for (const auto& pet : tables.st_pet) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_pet", pet.pet_id, column, value, what);
        };
        expect(tables.st_pet_skin.find(pet.pet_id, pet.pet_id), "pet_id", pet.pet_id, "no base skin in st_pet_skin");
        expect(tables.st_head.find(pet.pet_id), "pet_id", pet.pet_id, "no icon in st_head");
        expect(pet.ability_grow > 0, "ability_grow", pet.ability_grow, "is a divisor");
        for (const auto& skill : pets::uniqueSkills(pet)) {
            expect(tables.st_skill.find(skill.skill_id), "unique_skill", skill.skill_id, "no such skill");
            checkProp("st_pet", pet.pet_id, "activate_prop", skill.prop_id);
        }
        for (int position = 1; position <= 6; ++position)
            expect(faces.contains({pet.pet_id, position}), "position", position, "no first reaction in st_pet_face");
        for (const auto& [condition, values] : dialogue)
            for (const int value : values)
                expect(!tables.st_pet_dialogue.find(pet.pet_id, condition, value).empty(), "condition", condition,
                       "a line is missing in st_pet_dialogue");
    }
    for (const auto& skin : tables.st_pet_skin) {
        check(tables.st_pet.find(skin.config_id) && pets::petOfSkin(skin.skin_id) == skin.config_id, "st_pet_skin",
              skin.skin_id, "config_id", skin.config_id, "not its pet");
        check(!tables.st_pet_dialogue.find(skin.skin_id, 5, 0).empty(), "st_pet_skin", skin.skin_id, "skin_id",
              skin.skin_id, "no introduction in st_pet_dialogue");
        const auto* goods = tables.st_shop.find(Skin_Type, skin.skin_id);
        check((skin.way == 1) == (goods != nullptr), "st_pet_skin", skin.skin_id, "way", skin.way,
              "differs from st_shop");
        if (goods)
            check(goods->price == skin.skin_price && goods->item_id == skin.skin_id, "st_shop", skin.skin_id, "price",
                  goods->price, "differs from st_pet_skin");
    }
    for (const auto& note : tables.st_note_skill) {
        check(tables.st_pet.find(note.pet_id), "st_note", note.config_id, "pet_id", note.pet_id, "no such pet");
        checkProp("st_note", note.config_id, "prop_id", note.prop_id);
        if (note.effect1 == effects::CHEAPER_MATERIAL)
            check(tables.st_menu_material.find(note.effect2), "st_note", note.config_id, "effect2", note.effect2,
                  "no such material");
    }
}

void Relations::checkRecruitment() {
    for (const auto& row : tables.st_summon_rate) {
        const auto* pet = tables.st_pet.find(pets::petOfSkin(row.pet_id));
        check(pet && pet->quality == row.quality, "st_summon_rate", row.summon_id, "pet_id", row.pet_id,
              "no pet of this quality");
    }
    for (const auto& row : tables.st_summon) checkProp("st_summon", row.summonpool_id, "prop1", row.prop1);
}

void Relations::checkShops() {
    for (const auto& goods : tables.st_shop) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_shop", goods.goods_id, column, value, what);
        };
        expect(itemExists(goods.item_type, goods.item_id), "item_id", goods.item_id, "no such item");
        expect(goods.price_type >= PROP_GOLD_ID && goods.price_type <= PROP_AD_COIN, "price_type", goods.price_type,
               "no currency");
        expect(goods.price > 0 && goods.times > 0, "price", goods.price, "cannot be bought");
        if (goods.shop_id >= Material_Type)
            if (const auto* material = tables.st_menu_material.find(goods.item_id))
                expect(material->quality > 1 && material->type == goods.shop_id - Toy_Type - 1, "item_id",
                       goods.item_id, "owned for ever by everybody, or of the other market");
    }
    for (const auto& pack : tables.st_mall) {
        check(pack.shop_id >= 1 && pack.shop_id <= 4, "st_mall", pack.gift_id, "shop_id", pack.shop_id, "no such tab");
        for (const auto& item : shops::contents(pack))
            check(itemExists(item.reward_type, item.item_id) && item.number > 0, "st_mall", pack.gift_id, "item_id",
                  item.item_id, "no such item");
        check(pack.dailyItem_type1 == 0 || itemExists(pack.dailyItem_type1, pack.dailyItem_id1), "st_mall",
              pack.gift_id, "dailyItem_id1", pack.dailyItem_id1, "no such item");
        check(shops::isCard(pack) == (pack.gift_id == shops::monthCard || pack.gift_id == shops::weekCard), "st_mall",
              pack.gift_id, "dailyItem_type1", pack.dailyItem_type1,
              "only the month card and the week card are counted down");
    }
    for (const auto& advert : tables.st_ad) checkProp("st_ad", advert.config_id, "prop_id", advert.prop_id);
}

void Relations::checkGuests() {
    const std::map<int, std::vector<int>> conditions = {
        {customers::COMMENT_PAYING, {2}},
        {customers::COMMENT_ENVIRONMENT, {1, 2}},
        {customers::COMMENT_COMFORT, {1, 2}},
        {customers::COMMENT_PRICE, {1, 2}},
        {customers::COMMENT_WAITING, {1, 2}},
        {customers::COMMENT_TASTE, {9, 10, 11, 12, 15, 16, 17, 18, 19, 20, 21}},
        {customers::COMMENT_VISIT, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}}};
    check(tables.st_customer_name_index.size() > 0, "st_customer_name", 0, "rows", 0, "is empty");
    for (const auto& names : tables.st_customer_name_index)
        for (const auto& [type, outcomes] : conditions)
            for (const int outcome : outcomes)
                check(!tables.st_customer_comment.find(names[0].customer_id, type, outcome).empty(),
                      "st_customer_comment", names[0].customer_id, "comment_condition", 100 * type + outcome,
                      "nothing to say (type and condition)");

    for (const auto& chapter : tables.st_chapter) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_chapter", chapter.chapter_id, column, value, what);
        };
        for (const int type : {chapter.customer_type1, chapter.customer_type2, chapter.customer_type3,
                               chapter.customer_type4, chapter.customer_type5})
            expect(tables.st_customer.find(type), "customer_type", type, "no such type");
        for (const auto& range : tasteRanges(chapter)) expect(range.min <= range.max, "taste", range.min, "no range");
        expect(chapter.customer_num_min >= 1 && chapter.customer_num_min <= chapter.customer_num_max &&
                   chapter.customer_num_max <= customers::largestTeam,
               "customer_num_max", chapter.customer_num_max, "no team of this size");
    }
    for (int id = 1; id <= 10; ++id)
        check(tables.st_chapter.find(id), "st_chapter", id, "chapter_id", id, "is missing");
}

void Relations::checkStories() {
    std::map<int, int> lines;
    for (const auto& row : tables.st_story)
        check(row.story1_id == ++lines[row.story_id], "st_story", row.story_id, "story1_id", row.story1_id,
              "not the next line");
    for (const auto& row : tables.st_story) {
        for (const int next : {row.story2_goto1, row.story2_goto2, row.story2_goto3})
            check(next == 0 || lines.contains(next), "st_story", row.story_id, "story2_goto", next, "no such story");
        check(row.active_chapter == 0 || tables.st_chapter.find(row.active_chapter), "st_story", row.story_id,
              "active_chapter", row.active_chapter, "no such chapter");
        const bool guest = stories::isGuestModel(row.character_id);
        const bool pet = row.character_id > stories::manager && !guest;
        check(!pet || tables.st_pet.find(row.character_id), "st_story", row.story_id, "character_id", row.character_id,
              "no such pet");
        check(!guest || !tables.st_customer_name.find(row.character_id).empty(), "st_story", row.story_id,
              "character_id", row.character_id, "no such guest");
    }
    for (const auto& row : tables.st_pet_story)
        check(lines.contains(row.story_id), "st_pet_story", row.pet_id, "story_id", row.story_id, "no such story");
    for (const int opening : {1000, 1001})
        check(lines.contains(opening), "st_story", opening, "story_id", opening, "the opening");
}

void Relations::checkMissions() {
    std::map<std::string, int> groups;
    std::set<int> groupIds;
    for (const auto& mission : tables.st_mission) {
        const auto expect = [&](bool holds, const char* column, int value, const char* what) {
            check(holds, "st_mission", mission.mission_id, column, value, what);
        };
        expect(mission.param2 > 0, "param2", mission.param2, "no target");
        expect(mission.pre_id == 0 || tables.st_mission.find(mission.pre_id), "pre_id", mission.pre_id, "no such one");
        if (mission.goto_ == 9) expect(tables.st_menu.find(mission.param2), "param2", mission.param2, "no such recipe");
        if (mission.type_id == missions::SELL_RECIPE)
            expect(tables.st_menu.find(mission.param1), "param1", mission.param1, "no such recipe");
        expect(std::set{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 100, 102}.contains(mission.goto_), "goto", mission.goto_,
               "no screen to jump to");
        if (mission.group_name == "0") continue;
        const auto [group, first] = groups.emplace(mission.group_name, mission.group_id);
        expect(group->second == mission.group_id, "group_id", mission.group_id, "its group_name has another one");
        if (first) expect(groupIds.insert(mission.group_id).second, "group_id", mission.group_id, "has two names");
    }
    const int season = tables.st_const_data.number("rank_mission_ID");
    const auto* reward = tables.st_mission.find(season);
    check(reward && (reward->mission_type == MISSION_TYPE_SEVEN || reward->mission_type == MISSION_TYPE_ECHIE),
          "st_const_data", 0, "rank_mission_ID", season, "no mission for the season's reward");
}

}  // namespace

std::vector<std::string> contradictionsIn(const GameTables& tables) { return Relations(tables).contradictions(); }

std::vector<std::string> forgottenIn(const GameTables& tables, const GameTables& earlier) {
    std::vector<std::string> found;
    const auto compare = [&found](const char* name, const auto& rows, const auto& before, auto key) {
        for (const auto& row : before) {
            if (!rows.find(row.*key))
                found.emplace_back(name).append(" " + std::to_string(row.*key) + ": is gone, and players may have it");
        }
    };
    compare("st_pet", tables.st_pet, earlier.st_pet, &PetRow::pet_id);
    compare("st_menu", tables.st_menu, earlier.st_menu, &MenuRow::menu_id);
    compare("st_prop", tables.st_prop, earlier.st_prop, &PropRow::config_id);
    compare("st_res_furniture", tables.st_res_furniture, earlier.st_res_furniture, &FurnitureRow::furniture_id);
    compare("st_head", tables.st_head, earlier.st_head, &HeadRow::config_id);
    compare("st_menu_material", tables.st_menu_material, earlier.st_menu_material, &MaterialRow::config_id);
    compare("st_skill", tables.st_skill, earlier.st_skill, &SkillRow::skill_id);
    compare("st_mission", tables.st_mission, earlier.st_mission, &MissionRow::mission_id);
    compare("st_chapter", tables.st_chapter, earlier.st_chapter, &ChapterRow::chapter_id);
    compare("st_ad", tables.st_ad, earlier.st_ad, &AdRow::config_id);
    return found;
}
