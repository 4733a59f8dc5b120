#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "rules/Days.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/Customers.h"

namespace wire {
class FoodData;
class MainMenu;
class MaterialData;
class UnlockMenuData;
}  // namespace wire

// The dish that was developed in one slot of a recipe.
struct FoodData {
    int menu_id = 0;
    int gird_id = 0;                   // the slot
    std::string name;                  // given by the player; getFoodName() returns what to show
    int score = 0;                     // the sum of the attributes
    recipes::Attributes attributes{};  // with the bonus of the recipe's level
    Tastes tastes{};
    std::vector<recipes::Amount> materials;  // never empty: a plain dish lists what its recipe asks for
};

// A recipe that the player has learned.
struct UnlockMenuData {
    int unlock_num = 1;  // how many slots are open
    int level = 1, exp = 0;
    int max_score = 0;                   // of all dishes ever made of it
    bool consignor = false;              // a dish of it is on sale at a friend's
    std::map<int, FoodData> food_datas;  // by slot

    const FoodData* food(int gird_id) const;
};

// The stock of an ingredient or a seasoning. It lasts for some time, however much is used.
struct MaterialData {
    std::int64_t num = 0;   // seconds, -1 for ever
    std::int64_t time = 0;  // when they began
};

using MainMenu = customers::DishOnMenu;

// Recipes, the dishes made of them, ingredients and the restaurant's menu. The server decides about all of it; what is
// calculated here is for showing.
class MenuDataModule {
public:
    static constexpr int slotCount = recipes::slotCount;
    static constexpr int forEver = -1;

    void init();  // once the static tables are there

    // ---- recipes ----
    std::map<int, UnlockMenuData> unlockMenuData;  // what the player owns, by recipe
    std::set<int> newUnlockMenuData;               // learned since the login, and not celebrated yet

    void addUnlockMenuData(const wire::UnlockMenuData& recipe);
    void addGridMenuData(const wire::FoodData& dish);
    void changeMenuExp(int menu_id, int exp);
    void changeMenuMaxScore(int menu_id, int score);
    void changeMenuName(int menu_id, int gird_id, const std::string& name);
    void chanegMenuConsignor(int menu_id, bool consignor);
    void clearNewUnlockMenuData() { newUnlockMenuData.clear(); }

    const UnlockMenuData* findMenu(int menu_id) const;  // null unless the player owns it
    const FoodData* findFood(int menu_id, int gird_id) const;
    bool isUnlockMenuPass(int menu_id) const { return findMenu(menu_id); }
    bool isExistGrid(int menu_id, int gird_id) const;  // whether the slot is open
    int getMenuMaxScore(int menu_id) const;
    std::string getFoodName(const FoodData& dish) const;
    std::int64_t getMenuChipNumber(int chip_id) const;
    enum MenuNums { ALL_MENU = 1, OWNED_MENU, LOCKED_MENU };
    int getMenuNums(int kind) const;
    // Whether the player has enough chips to learn a new recipe: this one or, without `menu_id`, any one of the
    // cuisine. Without a cuisine, any one at all.
    bool checkRedPoint(std::optional<int> menu_id = {}, std::optional<int> cuisine = {}) const;

    using MenuRows = std::vector<const MenuRow*>;
    std::map<int, MenuRows> menuTypeData;  // by cuisine
    std::map<int, std::string> menuTypeNmae;
    const MenuRows& getMenuDataForType(int cuisine) const;  // by id; empty for a cuisine without recipes
    void menuTypeDataSort(MenuRows& rows) const;            // owned ones first

    // ---- the restaurant's menu: a recipe is on it with one of its dishes at most ----
    std::map<int, MainMenu> mainMenuData;  // by recipe

    void addMainMenuData(const wire::MainMenu& entry);
    void removeMainMenuData(const wire::MainMenu& entry);
    bool isMainMenuGridId(int menu_id, int gird_id) const;
    bool hasPlaceFor(int menu_id) const;  // its own, or a free one

    // ---- ingredients and seasonings ----
    enum MATERIAL_TYPE { MATERIAL = 1, RELISH = 2 };
    std::map<int, MaterialData> materialData, foreverMaterialData;  // the latter can be given to friends

    void addMaterialData(const wire::MaterialData& stock);
    // Returns the seconds left, or `forEver`. 0 if there is no stock, or if it has run out.
    std::int64_t getMaterialUseLimitTime(int material_id) const;
    static constexpr std::int64_t twelveHours = 12 * secondsAnHour;
    bool isUseLimitMaterialTwelve(int material_id, std::int64_t seconds = twelveHours) const;

    using MaterialRows = std::vector<const MaterialRow*>;
    // The dish's materials that have run out. While there are any, the dish can't be sold.
    MaterialRows findOverdue(const FoodData& dish) const;

    const MaterialRows& getMenuDataForGrouId(int group_id) const;    // one material, from quality 1 upwards
    const MaterialRows& getMenuMaterialDataForType(int type) const;  // in quality 1, by id

    // ---- what dishes are worth ----
    // The grade for this score, from 1 to 11. 0 for a score below every grade, which has neither picture nor price.
    int getMenuScorePassScore(int menu_id, std::int64_t score) const;
    int getMenuPrice(int menu_id, int grade) const;
    // The recommended price of a dish in the player's current chapter, and its grade.
    chapters::Offer getOffer(int menu_id, std::int64_t score, std::span<const recipes::Amount> materials) const;
    chapters::Offer getOffer(const FoodData& dish) const { return getOffer(dish.menu_id, dish.score, dish.materials); }
    // Level and experience of the recipe after one more development, and what they add to each attribute of the dish.
    recipes::Progress getSaveMenuLv(int menu_id) const;
    int getSaveMenuLevelScore(int menu_id) const;
    // What the recipe's level has added to each attribute of its dishes.
    int getMenuLevelScore(int menu_id) const;
    // What the materials cost, less what the staff's talents save.
    std::int64_t getMaterialCost(std::span<const recipes::Amount> materials) const;

private:
    std::map<int, MaterialRows> materialCfgGroupData, materialCfgTypeData;
};
inline Shared<MenuDataModule> MenuData;
