// Recipes, the dishes developed from them, and the restaurant's menu.
#include "server/menus.h"

#include <algorithm>
#include <cmath>

#include "server/missions.h"
#include "server/props.h"
#include "server/world.h"

namespace {

constexpr int MAX_SLOTS = 5;
constexpr int MAX_DISH_NAME = 40;  // bytes: ten characters
constexpr int MAX_SEASONINGS = 4;
constexpr int MAX_UNITS = 3;  // of a seasoning
constexpr int MATERIALS = 8;  // columns for them in a recipe's row
constexpr int QUALITIES = 5;  // of a material, with ids that run on
constexpr int SEASONING = 2;

std::string column(const char* name, int slot, const char* end = "") { return name + std::to_string(slot) + end; }

wire::UnlockMenuData& ownedRecipe(save::Player& player, int menu_id) {
    for (auto& recipe : *player.mutable_recipes()) {
        if (recipe.menu_id() == menu_id) return recipe;
    }
    throw Refused{wire::NOT_OWNED};
}

const wire::FoodData* findDish(const save::Player& player, int menu_id, int gird_id) {
    for (const auto& recipe : player.recipes()) {
        if (recipe.menu_id() != menu_id) continue;
        for (const auto& dish : recipe.food_datas()) {
            if (dish.gird_id() == gird_id) return &dish;
        }
    }
    return nullptr;
}

// The place on the menu of any dish of this recipe.
auto findOnMenu(save::Player& player, int menu_id) {
    auto& menu = *player.mutable_menu();
    return std::find_if(menu.begin(), menu.end(), [=](const auto& entry) { return entry.menu_id() == menu_id; });
}

// A number of a dish, the column of st_menu that it starts from, and that of st_menu_material which raises it.
struct Value {
    const char* recipe;
    const char* seasoning;
    int (wire::FoodData::*get)() const;
    void (wire::FoodData::*set)(int);

    void add(wire::FoodData& dish, std::int64_t amount) const { (dish.*set)((dish.*get)() + int(amount)); }
};
using Dish = wire::FoodData;
constexpr Value ATTRIBUTES[] = {{"color", "color", &Dish::colour, &Dish::set_colour},
                                {"smell", "smell", &Dish::incense, &Dish::set_incense},
                                {"taste", "taste", &Dish::flavour, &Dish::set_flavour},
                                {"quantity", "size", &Dish::quantity, &Dish::set_quantity},
                                {"shape", "model", &Dish::appearance, &Dish::set_appearance}};
constexpr Value TASTES[] = {{"sour", "sour", &Dish::tart, &Dish::set_tart},
                            {"sweet", "sweet", &Dish::sweet, &Dish::set_sweet},
                            {"spicy", "spicy", &Dish::peppery, &Dish::set_peppery},
                            {"sault", "sault", &Dish::salty, &Dish::set_salty},
                            {"fresh", "fresh", &Dish::fresh, &Dish::set_fresh}};

void sumUp(Dish& dish) {
    dish.set_score(0);
    for (const Value& value : ATTRIBUTES) dish.set_score(dish.score() + (dish.*value.get)());
}

Dish plainDish(const Table::Row& recipe) {
    Dish dish;
    dish.set_menu_id(int(recipe.number("menu_id")));
    dish.set_gird_id(1);
    for (const Value& value : ATTRIBUTES) value.add(dish, recipe.number(value.recipe));
    for (const Value& value : TASTES) value.add(dish, recipe.number(value.recipe));
    sumUp(dish);
    return dish;
}

// Every level adds a point to each attribute of every dish of the recipe.
void gainRecipeExp(Visit& visit, wire::UnlockMenuData& recipe, int exp) {
    const auto& levels = visit.game.tables.st_menu_lv;
    const int before = recipe.level();
    recipe.set_exp(recipe.exp() + exp);
    for (;;) {
        const auto needed = levels.at(recipe.level()).number("menu_exp");
        if (needed < 0) recipe.set_exp(0);  // there is no higher level
        if (needed < 0 || recipe.exp() < needed) break;
        recipe.set_exp(int(recipe.exp() - needed));
        recipe.set_level(recipe.level() + 1);
    }
    for (Dish& dish : *recipe.mutable_food_datas()) {
        for (const Value& value : ATTRIBUTES) value.add(dish, recipe.level() - before);
        sumUp(dish);
        recipe.set_max_score(std::max(recipe.max_score(), dish.score()));
    }
    if (recipe.level() > before) {
        wire::SChangeMenuLevel change;
        *change.mutable_menu_datas() = recipe;
        return visit.push(change);
    }
    wire::SChangeMenuExp change;
    change.set_menu_id(recipe.menu_id());
    change.set_exp(recipe.exp());
    visit.push(change);
}

// The material's row, for a player who has it and whose stock is still good.
const Table::Row& validMaterial(const Visit& visit, int material_id) {
    const auto now = visit.game.now();
    for (const auto& stock : visit.player.materials()) {
        if (stock.material_id() != material_id) continue;
        if (stock.num() < 0 || stock.time() + stock.num() > now)
            return visit.game.tables.st_menu_material.at(material_id);
    }
    throw Refused{wire::MATERIAL_NOT_ENOUGH};
}

// A dish without a list is made of the plain materials of its recipe.
std::int64_t costOf(const Tables& tables, const Dish& dish) {
    std::int64_t cost = 0;
    const auto add = [&](std::int64_t material_id, std::int64_t count) {
        if (material_id) cost += tables.st_menu_material.at(material_id).number("cost") * count;
    };
    for (const auto& material : dish.materials()) add(material.material_id(), material.num());
    if (dish.materials_size()) return cost;
    const auto& recipe = tables.st_menu.at(dish.menu_id());
    for (int slot = 1; slot <= MATERIALS; ++slot) {
        add(recipe.number(column("prop", slot)), recipe.number(column("prop", slot, "_num")));
    }
    return cost;
}

wire::SGetAllMenu getAllMenu(Visit& visit, const wire::CGetAllMenu&) {
    wire::SGetAllMenu reply;
    *reply.mutable_menu_datas() = visit.player.recipes();
    *reply.mutable_material_datas() = visit.player.materials();
    return reply;
}

wire::SUnlockMenu unlockMenu(Visit& visit, const wire::CUnlockMenu& request) {
    const auto* row = visit.game.tables.st_menu.find(request.menu_id());
    if (!row) throw Refused{wire::NOT_FOUND};
    if (findDish(visit.player, request.menu_id(), 1)) throw Refused{wire::ALREADY_OWNED};
    pay(visit, int(row->number("menu_chip_id")), row->number("menu_chip_num"));
    wire::SUnlockMenu reply;
    *reply.mutable_menu_data() = *visit.player.add_recipes() = newRecipe(visit.game.tables, request.menu_id());
    return reply;
}

wire::SUnlockGird unlockGird(Visit& visit, const wire::CUnlockGird& request) {
    auto& recipe = ownedRecipe(visit.player, request.menu_id());
    if (recipe.unlock_num() >= MAX_SLOTS) throw Refused{wire::LIMIT_REACHED};
    const auto& row = visit.game.tables.st_menu.at(request.menu_id());
    pay(visit, int(row.number("menu_chip_id")), row.number(column("chip_cost", recipe.unlock_num())));
    recipe.set_unlock_num(recipe.unlock_num() + 1);
    wire::SUnlockGird reply;
    *reply.mutable_menu_data() = recipe;
    return reply;
}

wire::SUseChipByLevel useChipByLevel(Visit& visit, const wire::CUseChipByLevel& request) {
    auto& recipe = ownedRecipe(visit.player, request.menu_id());
    if (request.num() <= 0) throw Refused{wire::BAD_REQUEST};
    if (visit.game.tables.st_menu_lv.at(recipe.level()).number("menu_exp") < 0) throw Refused{wire::LIMIT_REACHED};
    pay(visit, int(visit.game.tables.st_menu.at(recipe.menu_id()).number("menu_chip_id")), request.num());
    gainRecipeExp(visit, recipe, request.num());
    return {};
}

// Puts the recipe's main materials into the dish, in the qualities that the request chose.
void addMaterials(const Visit& visit, Dish& dish, const Table::Row& recipe, const wire::CDevelopmentMenu& request) {
    double better = 0;
    for (int slot = 1; slot <= MATERIALS; ++slot) {
        const auto plain_id = recipe.number(column("prop", slot));
        if (!plain_id) continue;
        const auto chosen = std::ranges::find_if(request.material_data(), [plain_id](const auto& material) {
            return material.material_id() >= plain_id && material.material_id() < plain_id + QUALITIES;
        });
        if (chosen == request.material_data().end()) throw Refused{wire::MATERIAL_NOT_ENOUGH};
        auto& used = *dish.add_materials();
        used.set_material_id(chosen->material_id());
        used.set_num(int(recipe.number(column("prop", slot, "_num"))));
        better += 5.0 * double(validMaterial(visit, used.material_id()).number("quality") - 1) / 100 * used.num();
    }
    for (const Value& value : ATTRIBUTES) value.add(dish, std::int64_t(std::floor((dish.*value.get)() * better)));
}

void addSeasoning(const Visit& visit, Dish& dish, const wire::MaterialNum& seasoning) {
    const auto& material = validMaterial(visit, seasoning.material_id());
    const int count = seasoning.num();
    if (material.number("type") != SEASONING || count < 1 || count > MAX_UNITS) throw Refused{wire::BAD_REQUEST};
    std::int64_t match = 0;
    for (const auto& row : visit.game.tables.st_menu_material_group) {
        if (row.number("group_id") != material.number("group_id") || row.number("menu_id") != dish.menu_id()) continue;
        match =
            count <= row.number("threshold") ? row.number("match") : visit.game.tables.constant("match_overthreshold");
    }
    for (const Value& value : ATTRIBUTES) value.add(dish, material.number(value.seasoning) * match * count);
    for (const Value& value : TASTES) value.add(dish, material.number(value.seasoning) * count);
    *dish.add_materials() = seasoning;
}

wire::SDevelopmentMenu developmentMenu(Visit& visit, const wire::CDevelopmentMenu& request) {
    auto& recipe = ownedRecipe(visit.player, request.menu_id());
    const auto& row = visit.game.tables.st_menu.at(request.menu_id());
    if (request.gird_id() < 1 || request.gird_id() > recipe.unlock_num()) throw Refused{wire::SLOT_LOCKED};
    if (request.name().size() > MAX_DISH_NAME) throw Refused{wire::NAME_TOO_LONG};
    if (request.relish_data_size() > MAX_SEASONINGS) throw Refused{wire::BAD_REQUEST};

    Dish dish = plainDish(row);
    dish.set_gird_id(request.gird_id());
    if (!request.name().empty()) dish.set_name(request.name());
    addMaterials(visit, dish, row, request);
    for (const auto& seasoning : request.relish_data()) addSeasoning(visit, dish, seasoning);
    for (const Value& value : ATTRIBUTES) value.add(dish, recipe.level() - 1);

    pay(visit, int(row.number("menu_chip_id")), row.number("cost"));
    pay(visit, GOLD, costOf(visit.game.tables, dish));
    auto& dishes = *recipe.mutable_food_datas();
    const auto old = std::ranges::find(dishes, dish.gird_id(), &Dish::gird_id);
    (old == dishes.end() ? *dishes.Add() : *old) = dish;
    gainRecipeExp(visit, recipe, 1);  // which also sums up the new dish

    auto& restaurant = *visit.player.mutable_restaurant();
    restaurant.set_make_food_num(restaurant.make_food_num() + 1);
    countMission(visit, DEVELOP_DISHES, 1);
    wire::SDevelopmentMenu reply;
    *reply.mutable_food_data() = *findDish(visit.player, dish.menu_id(), dish.gird_id());
    return reply;
}

wire::SGetAllMainMenu getAllMainMenu(Visit& visit, const wire::CGetAllMainMenu&) {
    wire::SGetAllMainMenu reply;
    *reply.mutable_main_menus() = visit.player.menu();
    return reply;
}

void checkPrice(const Tables& tables, const wire::MainMenu& entry) {
    if (entry.sale_gold() < 0 || entry.sale_gold() > tables.constant("menu_max_price"))
        throw Refused{wire::BAD_REQUEST};
}

// A recipe is on the menu once: another dish of it, or another price, takes its place.
wire::SAddMainMenu addMainMenu(Visit& visit, const wire::CAddMainMenu& request) {
    wire::MainMenu added = request.main_menu();
    if (!findDish(visit.player, added.menu_id(), added.gird_id())) throw Refused{wire::NOT_OWNED};
    checkPrice(visit.game.tables, added);
    added.set_sale_gold(added.sale_gold());  // 0 is a price too

    wire::SAddMainMenu reply;
    auto& menu = *visit.player.mutable_menu();
    auto place = findOnMenu(visit.player, added.menu_id());
    if (place == menu.end()) place = findOnMenu(visit.player, request.del_menu().menu_id());
    if (place == menu.end()) {
        const int level = visit.player.restaurant().level();
        if (menu.size() >= visit.game.tables.st_res_lv.at(level).number("menu_max")) throw Refused{wire::LIMIT_REACHED};
        *menu.Add() = added;
    } else {
        if (place->menu_id() != added.menu_id()) *reply.mutable_del_menu() = *place;
        *place = added;
    }
    *reply.mutable_main_menu() = added;
    return reply;
}

wire::SDelMainMenu delMainMenu(Visit& visit, const wire::CDelMainMenu& request) {
    const auto place = findOnMenu(visit.player, request.main_menu().menu_id());
    if (place == visit.player.mutable_menu()->end()) throw Refused{wire::NOT_FOUND};
    wire::SDelMainMenu reply;
    *reply.add_main_menu() = *place;
    visit.player.mutable_menu()->erase(place);
    return reply;
}

wire::SSetMainMenuSale setMainMenuSale(Visit& visit, const wire::CSetMainMenuSale& request) {
    const auto place = findOnMenu(visit.player, request.main_menu().menu_id());
    if (place == visit.player.mutable_menu()->end()) throw Refused{wire::NOT_FOUND};
    checkPrice(visit.game.tables, request.main_menu());
    place->set_sale_gold(request.main_menu().sale_gold());
    wire::SSetMainMenuSale reply;
    *reply.mutable_main_menu() = *place;
    return reply;
}

}  // namespace

wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id) {
    wire::UnlockMenuData recipe;
    recipe.set_menu_id(menu_id);
    recipe.set_unlock_num(1);
    recipe.set_level(1);
    *recipe.add_food_datas() = plainDish(tables.st_menu.at(menu_id));
    recipe.set_max_score(recipe.food_datas(0).score());
    return recipe;
}

int grade(const Table::Row& recipe, int score) {
    constexpr const char* GRADES[] = {"c", "b", "a", "s", "ss", "sss", "add7", "add8", "add9", "add10", "add11"};
    int best = 0;
    for (int grade = 1; grade <= int(std::size(GRADES)); ++grade) {
        if (recipe.number(std::string(GRADES[grade - 1]) + "_score") <= score) best = grade;
    }
    return best;
}

int gradeOnMenu(const Tables& tables, const save::Player& player, int menu_id) {
    for (const auto& entry : player.menu()) {
        if (entry.menu_id() != menu_id) continue;
        const Dish* dish = findDish(player, menu_id, entry.gird_id());
        return dish ? grade(tables.st_menu.at(menu_id), dish->score()) : 0;
    }
    return 0;
}

int materialCost(const Tables& tables, const save::Player& player, int menu_id, int gird_id) {
    const Dish* dish = findDish(player, menu_id, gird_id);
    return dish ? int(costOf(tables, *dish)) : 0;
}

void answerMenus(Answers& answers) {
    answers.add(getAllMenu);
    answers.add(unlockMenu);
    answers.add(unlockGird);
    answers.add(useChipByLevel);
    answers.add(developmentMenu);
    answers.add(getAllMainMenu);
    answers.add(addMainMenu);
    answers.add(delMainMenu);
    answers.add(setMainMenuSale);
}
