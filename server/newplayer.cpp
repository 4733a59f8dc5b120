#include "server/newplayer.h"

#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Player.h"
#include "server/adorns.h"
#include "server/pets.h"
#include "server/recipes.h"
#include "server/world.h"

namespace {

constexpr Placement furniture[] = {
    {1010801, player::firstRoom + 1, player::firstRoom - 3, 4},  // door
    {1010301, 1, 1, 2},                                          // checkout
    {1010401, 1, 4, 1},                                          // stove
    {1010201, 4, 1, 2},                                          // tables for one
    {1010201, 4, 3, 1},
    {1010201, 6, 5, 1},
    {1010201, 3, 6, 2},
    {1010703, 6, 1, 1},  // ornament
    {1010601, 0, 2, 1},  // windows
    {1010601, 0, 5, 1},
    {1010601, 2, 0, 2},
    {1010601, 5, 0, 2},
};
constexpr int plainFloor = 1010101;
constexpr int plainWallpaper = 1010501;

}  // namespace

Visit& newPlayer(Transaction& transaction, const std::string& name) {
    World& game = transaction.game;
    Visit& visit = transaction.visit(game.players.create(name));
    save::Player& player = visit.player;
    auto& info = *player.mutable_info();
    info.set_level(1);
    info.set_icon_id(Default_headId);
    info.set_gold(game.tables.constant("player_init_gold_coin"));
    info.set_blue_diamond(game.tables.constant("player_init_bluediamond"));
    info.set_help_reward(0);
    info.set_create_time(game.now());
    auto& head = *player.add_heads();
    head.set_icon_id(info.icon_id());
    head.set_end_time(-1);

    auto& restaurant = *player.mutable_restaurant();
    restaurant.set_theme_id(1);
    restaurant.set_chapter_id(1);
    restaurant.set_level(1);
    restaurant.set_width(player::firstRoom + 2);
    restaurant.set_height(player::firstRoom + 2);
    for (const Placement& place : furniture) put(player, place);
    lineRoom(player, plainFloor, plainWallpaper);

    for (const int pet_id : {6001, 6005, 6007}) *player.add_pets() = newPet(game.tables, player, pet_id);
    for (const int job : {MANAGER, CHEF, WAITER}) {
        auto& slot = *player.add_staff();
        slot.set_gird_id(job);
        slot.set_job(job);
    }

    for (const int menu_id : {20002, 20005}) *player.add_recipes() = newRecipe(game.tables, menu_id);
    for (const auto& row : game.tables.st_menu_material) {
        if (row.quality != 1) continue;
        auto& material = *player.add_materials();
        material.set_material_id(row.config_id);
        material.set_num(kitchen::forEver);
        material.set_time(game.now());
    }

    visit.tell(happened::PlayerCreated{});
    return visit;
}
