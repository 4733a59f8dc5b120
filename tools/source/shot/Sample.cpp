#include "Sample.h"

#include <algorithm>

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "menu.pb.h"
#include "reward.pb.h"

namespace {

void hold(int item, int number) {
    wire::PropItemData prop;
    prop.set_prop_id(item);
    prop.set_num(number);
    PropData->addProp(prop);
}

// A dish as good as its slot's number, and as the level has made it.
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

// Two recipes of three, in all stages, and chips for some of the others.
void loadSampleRecipes() {
    int count = 0;
    for (const MenuRow& row : ConfigData->st_menu) {
        hold(row.menu_chip_id, ++count % 2 ? row.menu_chip_num + 7 : row.menu_chip_num / 3);
        if (count % 3 == 0) continue;
        wire::UnlockMenuData recipe;
        recipe.set_menu_id(row.menu_id);
        recipe.set_level(count == 1 ? 100 : 1 + count * 7 % 30);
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
}

// Every kind of furniture that fits into a restaurant of its level.
const std::vector<SamplePlace> homely{
    // The door, the stoves and the checkout.
    {1010801, 0, 0, 4, 8},
    {1010402, 1, 1, 1, 8},
    {1010401, 1, 5, 1, 8},
    {1010301, 6, 1, 1, 8},
    // Tables; one of them could be better.
    {1010203, 4, 4, 2, 8},
    {1010202, 3, 8, 2, 4},
    {1010201, 1, 8, 2, 8},
    {1010201, 4, 1, 1, 8},
    {1010201, 8, 7, 3, 8},
    // Plants, and the windows.
    {1010703, 8, 1, 1, 8},
    {1010703, 3, 1, 1, 8},
    {1010703, 8, 3, 1, 8},
    {1010601, 3, 0, 2, 8},
    {1010601, 5, 0, 2, 8},
    {1010601, 7, 0, 2, 8},
    {1010601, 0, 3, 1, 8},
    {1010601, 0, 5, 1, 8},
    {1010601, 0, 7, 1, 8},
};

}  // namespace

void furnish(int room, int floor, int wallpaper, const std::vector<SamplePlace>& places) {
    CTTileData->Tile_M = CTTileData->Tile_N = room;
    auto& placed = CTAdornData->OnMap_Adorn_Data;
    placed.clear();
    const auto put = [&](const SamplePlace& place) {
        const int id = static_cast<int>(placed.size()) + 1;
        placed[id] = {.id = id,
                      .config_id = place.config_id,
                      .level = place.level,
                      .m = place.m,
                      .n = place.n,
                      .direction = place.direction};
    };
    for (int m = 1; m <= room; ++m) {
        put({wallpaper, m, 0});
        put({wallpaper, 0, m});
        for (int n = 1; n <= room; ++n) put({floor, m, n});
    }
    for (const auto& place : places) put(place);
}

void loadSamplePlayer() {
    auto& player = RoleData->player_info;
    player.player_id = 1001;
    player.name = "곰돌이식당주인";
    player.icon_id = 6001;
    player.level = 36;
    player.guide = 10000;
    player.gold = 12'345'678;
    player.pink_diamond = 2'450;
    player.blue_diamond = 13'800;
    player.zelk_coin = 5'120;
    player.adorn_coin = 860;
    player.friend_point = 340;
    player.ad_coin = 25;
    player.ct_level = 8;
    player.ct_exp = 4'200;
    player.chapter_id = 3;
    player.rating = 1'240;
    player.Hot_num = 356;
    loadSampleRecipes();
    furnish(8, 1010101, 1010501, homely);
}
