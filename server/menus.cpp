// Recipes, materials and the restaurant's menu.
#include "server/menus.h"

#include "server/visit.h"

wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id) {
    const auto& row = tables.st_menu.at(menu_id);
    wire::UnlockMenuData recipe;
    recipe.set_menu_id(menu_id);
    recipe.set_unlock_num(1);
    recipe.set_level(1);
    recipe.set_max_score(int(row.number("a_score")));

    auto& dish = *recipe.add_food_datas();
    dish.set_menu_id(menu_id);
    dish.set_gird_id(1);
    dish.set_score(recipe.max_score());
    dish.set_colour(int(row.number("color")));
    dish.set_incense(int(row.number("smell")));
    dish.set_flavour(int(row.number("taste")));
    dish.set_quantity(int(row.number("quantity")));
    dish.set_appearance(int(row.number("shape")));
    dish.set_tart(int(row.number("sour")));
    dish.set_sweet(int(row.number("sweet")));
    dish.set_peppery(int(row.number("spicy")));
    dish.set_salty(int(row.number("sault")));
    dish.set_fresh(int(row.number("fresh")));
    return recipe;
}

namespace {

wire::SGetAllMenu getAllMenu(Visit& visit, const wire::CGetAllMenu&) {
    wire::SGetAllMenu reply;
    *reply.mutable_menu_datas() = visit.player.recipes();
    *reply.mutable_material_datas() = visit.player.materials();
    return reply;
}

wire::SGetAllMainMenu getAllMainMenu(Visit& visit, const wire::CGetAllMainMenu&) {
    wire::SGetAllMainMenu reply;
    *reply.mutable_main_menus() = visit.player.menu();
    return reply;
}

}  // namespace

void answerMenus(Answers& answers) {
    answers.add(getAllMenu);
    answers.add(getAllMainMenu);
}
