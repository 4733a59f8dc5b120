#include "app/DataCenter/MenuData.h"

#include <algorithm>
#include <limits>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/public/ServerTime.h"
#include "app/texts/RecipeTexts.h"
#include "menu.pb.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Pets.h"

namespace {

// Returns the materials of a dish. The amounts of the main ones are the recipe's, whatever was sent.
std::vector<recipes::Amount> materialsOf(const wire::FoodData& dish, const MenuRow& menu) {
    const auto main = recipes::mainMaterials(menu);
    if (dish.materials().empty()) return main;
    std::vector<recipes::Amount> materials;
    for (const auto& sent : dish.materials()) {
        const auto own = std::ranges::find(main, sent.material_id(), &recipes::Amount::id);
        materials.push_back({sent.material_id(), own == main.end() ? sent.num() : own->number});
    }
    return materials;
}

// The table rows of these materials, without those that this client doesn't know.
std::vector<recipes::Material> rowsOf(std::span<const recipes::Amount> materials) {
    std::vector<recipes::Material> known;
    for (const auto& [id, number] : materials) {
        if (const MaterialRow* row = ConfigData->st_menu_material.find(id)) known.push_back({row, number});
    }
    return known;
}

template <class Map>
const typename Map::mapped_type& entryOf(const Map& map, int key) {
    static const typename Map::mapped_type none{};
    const auto found = map.find(key);
    return found == map.end() ? none : found->second;
}

template <class Map>
auto* lookUp(Map& map, int key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

}  // namespace

const FoodData* UnlockMenuData::food(int gird_id) const { return lookUp(food_datas, gird_id); }

void MenuDataModule::init() {
    for (const MenuRow& row : ConfigData->st_menu) {
        menuTypeData[row.cuisine].push_back(&row);
        menuTypeNmae.try_emplace(row.cuisine, row.cuisine_name);
    }
    for (const MaterialRow& row : ConfigData->st_menu_material) {
        materialCfgGroupData[row.group_id].push_back(&row);
        if (row.quality == 1) materialCfgTypeData[row.type].push_back(&row);
    }
    for (auto& [group, rows] : materialCfgGroupData) std::ranges::stable_sort(rows, {}, &MaterialRow::quality);
}

// ---- recipes ----

void MenuDataModule::addUnlockMenuData(const wire::UnlockMenuData& recipe) {
    if (!ConfigData->st_menu.find(recipe.menu_id())) return;  // newer than this client
    const auto [entry, isNew] = unlockMenuData.try_emplace(recipe.menu_id());
    if (isNew) newUnlockMenuData.insert(recipe.menu_id());
    UnlockMenuData& menu = entry->second;
    menu.unlock_num = recipe.unlock_num();
    menu.level = std::max(recipe.level(), 1);
    menu.exp = recipe.exp();
    menu.max_score = recipe.max_score();
    menu.consignor = recipe.consignor();
    for (const auto& dish : recipe.food_datas()) addGridMenuData(dish);
}

void MenuDataModule::addGridMenuData(const wire::FoodData& dish) {
    UnlockMenuData* menu = lookUp(unlockMenuData, dish.menu_id());
    if (!menu || dish.gird_id() < 1 || dish.gird_id() > slotCount) return;
    menu->food_datas[dish.gird_id()] = {
        .menu_id = dish.menu_id(),
        .gird_id = dish.gird_id(),
        .name = dish.name(),
        .score = dish.score(),
        .attributes = {dish.colour(), dish.incense(), dish.flavour(), dish.quantity(), dish.appearance()},
        .tastes = kitchen::tastesOf(dish),
        .materials = materialsOf(dish, *ConfigData->st_menu.find(dish.menu_id())),
    };
}

void MenuDataModule::changeMenuExp(int menu_id, int exp) {
    if (auto* menu = lookUp(unlockMenuData, menu_id)) menu->exp = exp;
}

void MenuDataModule::changeMenuMaxScore(int menu_id, int score) {
    if (auto* menu = lookUp(unlockMenuData, menu_id)) menu->max_score = std::max(menu->max_score, score);
}

void MenuDataModule::changeMenuName(int menu_id, int gird_id, const std::string& name) {
    auto* menu = lookUp(unlockMenuData, menu_id);
    if (auto* dish = menu ? lookUp(menu->food_datas, gird_id) : nullptr) dish->name = name;
}

void MenuDataModule::chanegMenuConsignor(int menu_id, bool consignor) {
    if (auto* menu = lookUp(unlockMenuData, menu_id)) menu->consignor = consignor;
}

const UnlockMenuData* MenuDataModule::findMenu(int menu_id) const { return lookUp(unlockMenuData, menu_id); }

const FoodData* MenuDataModule::findFood(int menu_id, int gird_id) const {
    const UnlockMenuData* menu = findMenu(menu_id);
    return menu ? menu->food(gird_id) : nullptr;
}

bool MenuDataModule::isExistGrid(int menu_id, int gird_id) const {
    const UnlockMenuData* menu = findMenu(menu_id);
    return menu && gird_id <= menu->unlock_num;
}

int MenuDataModule::getMenuMaxScore(int menu_id) const {
    const UnlockMenuData* menu = findMenu(menu_id);
    return menu ? menu->max_score : 0;
}

std::string MenuDataModule::getFoodName(const FoodData& dish) const {
    const std::string& recipe = ConfigData->st_menu.find(dish.menu_id)->menu_name;
    if (dish.gird_id == 1) return recipe;
    return dish.name.empty() ? Language->menuui.text_grid(recipe, dish.gird_id) : dish.name;
}

std::int64_t MenuDataModule::getMenuChipNumber(int chip_id) const { return PropData->getPropNums(chip_id); }

int MenuDataModule::getMenuNums(int kind) const {
    const int all = static_cast<int>(ConfigData->st_menu.size()), owned = static_cast<int>(unlockMenuData.size());
    return kind == ALL_MENU ? all : kind == OWNED_MENU ? owned : kind == LOCKED_MENU ? all - owned : 0;
}

bool MenuDataModule::checkRedPoint(std::optional<int> menu_id, std::optional<int> cuisine) const {
    const auto canBeLearned = [this](const MenuRow& row) {
        return !isUnlockMenuPass(row.menu_id) && getMenuChipNumber(row.menu_chip_id) >= row.menu_chip_num;
    };
    if (menu_id) {
        const MenuRow* row = ConfigData->st_menu.find(*menu_id);
        return row && canBeLearned(*row);
    }
    return std::ranges::any_of(ConfigData->st_menu, [&](const MenuRow& row) {
        return (!cuisine || row.cuisine == *cuisine) && canBeLearned(row);
    });
}

const MenuDataModule::MenuRows& MenuDataModule::getMenuDataForType(int cuisine) const {
    return entryOf(menuTypeData, cuisine);
}

void MenuDataModule::menuTypeDataSort(MenuRows& rows) const {
    std::ranges::sort(rows, {},
                      [this](const MenuRow* row) { return std::pair(!isUnlockMenuPass(row->menu_id), row->menu_id); });
}

// ---- the restaurant's menu ----

void MenuDataModule::addMainMenuData(const wire::MainMenu& entry) {
    if (!ConfigData->st_menu.find(entry.menu_id())) return;
    mainMenuData[entry.menu_id()] = {entry.menu_id(), entry.gird_id(), entry.sale_gold()};
}

void MenuDataModule::removeMainMenuData(const wire::MainMenu& entry) {
    if (isMainMenuGridId(entry.menu_id(), entry.gird_id())) mainMenuData.erase(entry.menu_id());
}

bool MenuDataModule::isMainMenuGridId(int menu_id, int gird_id) const {
    const MainMenu* entry = lookUp(mainMenuData, menu_id);
    return entry && entry->gird_id == gird_id;
}

bool MenuDataModule::hasPlaceFor(int menu_id) const {
    const auto* level = ConfigData->st_res_lv.find(RoleData->player_info.ct_level);
    return mainMenuData.contains(menu_id) || (level && std::ssize(mainMenuData) < level->menu_max);
}

// ---- ingredients and seasonings ----

void MenuDataModule::addMaterialData(const wire::MaterialData& stock) {
    const MaterialData data{stock.num(), stock.time()};
    materialData[stock.material_id()] = data;
    const MaterialRow* row = ConfigData->st_menu_material.find(stock.material_id());
    if (data.num == forEver && row && row->quality > 1) foreverMaterialData.try_emplace(stock.material_id(), data);
}

std::int64_t MenuDataModule::getMaterialUseLimitTime(int material_id) const {
    const MaterialData* stock = lookUp(materialData, material_id);
    static_assert(forEver == kitchen::forEver);
    return stock ? kitchen::timeLeft(stock->num, stock->time, ServerTime->getTime()) : 0;
}

bool MenuDataModule::isUseLimitMaterialTwelve(int material_id, std::int64_t seconds) const {
    return kitchen::lasts(getMaterialUseLimitTime(material_id), seconds);
}

MenuDataModule::MaterialRows MenuDataModule::findOverdue(const FoodData& dish) const {
    MaterialRows overdue;
    for (const auto& material : dish.materials) {
        const MaterialRow* row = ConfigData->st_menu_material.find(material.id);
        if (row && getMaterialUseLimitTime(material.id) == 0) overdue.push_back(row);
    }
    return overdue;
}

const MenuDataModule::MaterialRows& MenuDataModule::getMenuDataForGrouId(int group_id) const {
    return entryOf(materialCfgGroupData, group_id);
}

const MenuDataModule::MaterialRows& MenuDataModule::getMenuMaterialDataForType(int type) const {
    return entryOf(materialCfgTypeData, type);
}

// ---- what dishes are worth ----

int MenuDataModule::getMenuScorePassScore(int menu_id, std::int64_t score) const {
    const MenuRow* row = ConfigData->st_menu.find(menu_id);
    return row ? recipes::gradeOf(*row, score) : 0;
}

int MenuDataModule::getMenuPrice(int menu_id, int grade) const {
    const MenuRow* row = ConfigData->st_menu.find(menu_id);
    return row && grade > 0 ? recipes::priceOf(*row, grade) : 0;
}

chapters::Offer MenuDataModule::getOffer(int menu_id, std::int64_t score,
                                         std::span<const recipes::Amount> materials) const {
    const ChapterRow* chapter = ConfigData->st_chapter.find(RoleData->player_info.chapter_id);
    const MenuRow* recipe = ConfigData->st_menu.find(menu_id);
    if (!recipe) return {};
    const int purse = chapter ? chapters::purseOf(*chapter) : std::numeric_limits<int>::max();
    return chapters::offerOf(purse, *recipe, score, rowsOf(materials));
}

recipes::Progress MenuDataModule::getSaveMenuLv(int menu_id) const {
    const UnlockMenuData* menu = findMenu(menu_id);
    return recipes::afterGain(menu ? recipes::Progress{menu->level, menu->exp} : recipes::Progress{}, 1,
                              ConfigData->st_menu_lv);
}

int MenuDataModule::getSaveMenuLevelScore(int menu_id) const { return std::max(getSaveMenuLv(menu_id).level, 1) - 1; }

int MenuDataModule::getMenuLevelScore(int menu_id) const {
    const UnlockMenuData* menu = findMenu(menu_id);
    return menu ? menu->level - 1 : 0;
}

std::int64_t MenuDataModule::getMaterialCost(std::span<const recipes::Amount> materials) const {
    return recipes::cost(rowsOf(materials), [](const MaterialRow& material) {
        return effects::discount(material, PetManagerData->PetTeam_Talent_Effect);
    });
}
