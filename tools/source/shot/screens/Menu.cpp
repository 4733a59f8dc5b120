#include <algorithm>

#include "../Sample.h"
#include "../Screens.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PropData.h"
#include "app/Menu/MenuDetailLayer.h"
#include "app/Menu/MenuGetLayer.h"
#include "app/Menu/MenuLayer.h"
#include "app/Menu/MenuSceneLayer.h"
#include "menu.pb.h"
#include "reward.pb.h"

namespace {

constexpr int toast = 20008;  // has the longest texts

void hold(int item, int number) {
    wire::PropItemData prop;
    prop.set_prop_id(item);
    prop.set_num(number);
    PropData->addProp(prop);
}

// Adds a dish to the recipe. It is better the higher its slot and the recipe's level are.
void addDish(wire::UnlockMenuData& recipe, const MenuRow& row, int slot) {
    wire::FoodData& dish = *recipe.add_food_datas();
    const int better = recipe.level() - 1 + 130 * (slot - 1);
    dish.set_menu_id(row.menu_id);
    dish.set_gird_id(slot);
    dish.set_colour(row.color + better);
    dish.set_incense(row.smell + better);
    dish.set_flavour(row.taste + better);
    dish.set_quantity(row.quantity + better);
    dish.set_appearance(row.shape + better);
    dish.set_score(dish.colour() + dish.incense() + dish.flavour() + dish.quantity() + dish.appearance());
    dish.set_tart(row.sour);
    dish.set_sweet(row.sweet + slot);
    dish.set_peppery(row.spicy);
    dish.set_salty(row.sault);
    dish.set_fresh(row.fresh);
    if (slot == 1) return;
    int quality = slot;
    for (const auto& [id, number] : recipes::mainMaterials(row)) {
        auto& material = *dish.add_materials();
        material.set_material_id(id + quality-- - 1);
        material.set_num(number);
    }
    for (const MaterialRow* relish : MenuData->getMenuMaterialDataForType(MenuDataModule::RELISH)) {
        if (dish.materials_size() > 5) break;
        auto& seasoning = *dish.add_materials();
        seasoning.set_material_id(relish->config_id);
        seasoning.set_num(1 + dish.materials_size() % 3);
    }
}

// Stocks everything but the finest qualities, so that some dishes lack what they are made of.
void stockUp() {
    constexpr int finest = 4;
    for (const MaterialRow& row : ConfigData->st_menu_material) {
        wire::MaterialData stock;
        stock.set_material_id(row.config_id);
        stock.set_num(MenuDataModule::forEver);
        if (row.quality < finest) MenuData->addMaterialData(stock);
    }
}

// Unlocks two of three recipes, at different levels. The player has chips for all recipes, and for every second one
// enough to unlock it.
void learnRecipes(Sample::Kind kind) {
    int count = 0;
    for (const MenuRow& row : ConfigData->st_menu) {
        hold(row.menu_chip_id, ++count % 2 ? row.menu_chip_num + 7 : row.menu_chip_num / 3);
        if (count % 3 == 0) continue;
        wire::UnlockMenuData recipe;
        recipe.set_menu_id(row.menu_id);
        recipe.set_level(kind == Sample::extreme ? 100 - count % 2 : 1 + count * 7 % 16);
        recipe.set_exp((recipe.level() + 4) / 10);
        recipe.set_unlock_num(1 + count % MenuDataModule::slotCount);
        for (int slot = 1; slot <= std::max(1, recipe.unlock_num() - 1); ++slot) addDish(recipe, row, slot);
        MenuData->addUnlockMenuData(recipe);
        if (count % 4) continue;
        wire::MainMenu sold;
        sold.set_menu_id(row.menu_id);
        sold.set_gird_id(1);
        MenuData->addMainMenuData(sold);
    }
    MenuData->clearNewUnlockMenuData();
    stockUp();
}

const Sample sample{learnRecipes};

const Screens menu{
    {"MenuSceneLayer", [] { ScreenLayer::open<MenuSceneLayer>(); }},
    {"MenuDetailLayer", [] { ScreenLayer::open<MenuDetailLayer>(toast, std::vector{20007, toast, 20010}); }},
    {"MenuLayer", [] { ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = 20004}); }},
    {"MenuGetLayer", [] { ScreenLayer::open<MenuGetLayer>(toast); }},
    {"MenuGetLayer/chips", [] { ScreenLayer::open<MenuGetLayer>(toast, false); }},
};

}  // namespace
