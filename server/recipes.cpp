// Recipes and the dishes developed from them.
#include "server/recipes.h"

#include <algorithm>

#include "engine/Strings.h"
#include "rules/formulas/Kitchen.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"
#include "server/mails.h"
#include "server/menus.h"
#include "server/missions.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/staff.h"
#include "server/world.h"

namespace {

constexpr int maxSeasonings = 4;
constexpr int qualities = 5;  // of a material; their ids are consecutive
constexpr int seasoning = 2;
constexpr int notesADay = 5;  // for a player who has too few for a recipe that a mission wants

using Dish = wire::FoodData;

Dish dishOf(const MenuRow& recipe, int gird_id, const recipes::Dish& made) {
    const auto [colour, smell, taste, quantity, shape] = made.attributes;
    Dish dish;
    dish.set_menu_id(recipe.menu_id);
    dish.set_gird_id(gird_id);
    dish.set_score(made.score);
    dish.set_colour(colour);
    dish.set_incense(smell);
    dish.set_flavour(taste);
    dish.set_quantity(quantity);
    dish.set_appearance(shape);
    dish.set_tart(made.tastes[SOUR]);
    dish.set_sweet(made.tastes[SWEET]);
    dish.set_peppery(made.tastes[SPICY]);
    dish.set_salty(made.tastes[SALTY]);
    dish.set_fresh(made.tastes[FRESH]);
    return dish;
}

void raise(Dish& dish, int points) {
    dish.set_colour(dish.colour() + points);
    dish.set_incense(dish.incense() + points);
    dish.set_flavour(dish.flavour() + points);
    dish.set_quantity(dish.quantity() + points);
    dish.set_appearance(dish.appearance() + points);
    dish.set_score(dish.colour() + dish.incense() + dish.flavour() + dish.quantity() + dish.appearance());
}

// Every level adds a point to each attribute of every dish of the recipe.
void gainRecipeExp(Visit& visit, wire::UnlockMenuData& recipe, int exp) {
    const int before = recipe.level();
    const auto reached = recipes::afterGain({before, recipe.exp()}, exp, visit.game.tables.st_menu_lv);
    recipe.set_level(reached.level);
    recipe.set_exp(reached.exp);
    for (Dish& dish : *recipe.mutable_food_datas()) {
        raise(dish, recipe.level() - before);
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

// Returns the material's row. Refuses the request if the player has none of it, or if it has run out.
const MaterialRow& validMaterial(const Visit& visit, int material_id) {
    if (materialTimeLeft(visit, material_id) == 0) throw Refused{wire::MATERIAL_NOT_ENOUGH};
    return visit.game.tables.st_menu_material.at(material_id);
}

std::int64_t costOf(const Tables& tables, const save::Player& player, const Dish& dish) {
    const auto talents = staffTalents(tables, player);
    return recipes::cost(ingredientsOf(tables, dish),
                         [&](const MaterialRow& material) { return effects::discount(material, talents); });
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
    pay(visit, row->menu_chip_id, row->menu_chip_num);
    wire::SUnlockMenu reply;
    *reply.mutable_menu_data() = *visit.player.add_recipes() = newRecipe(visit.game.tables, request.menu_id());
    return reply;
}

wire::SUnlockGird unlockGird(Visit& visit, const wire::CUnlockGird& request) {
    auto& recipe = ownRecipe(visit.player, request.menu_id());
    if (recipe.unlock_num() >= recipes::slotCount) throw Refused{wire::LIMIT_REACHED};
    const auto& row = visit.game.tables.st_menu.at(request.menu_id());
    pay(visit, row.menu_chip_id, recipes::chipsForSlot(row, recipe.unlock_num() + 1));
    recipe.set_unlock_num(recipe.unlock_num() + 1);
    wire::SUnlockGird reply;
    *reply.mutable_menu_data() = recipe;
    return reply;
}

wire::SUseChipByLevel useChipByLevel(Visit& visit, const wire::CUseChipByLevel& request) {
    auto& recipe = ownRecipe(visit.player, request.menu_id());
    if (request.num() <= 0) throw Refused{wire::BAD_REQUEST};
    if (visit.game.tables.st_menu_lv.at(recipe.level()).menu_exp < 0) throw Refused{wire::LIMIT_REACHED};
    pay(visit, visit.game.tables.st_menu.at(recipe.menu_id()).menu_chip_id, request.num());
    const auto onSale = offerOnMenu(visit.game.tables, visit.player, recipe.menu_id());
    gainRecipeExp(visit, recipe, request.num());
    followDish(visit, recipe.menu_id(), onSale);
    return {};
}

// The recipe's main materials, in the qualities that the request chose.
std::vector<recipes::Material> chosenMaterials(const Visit& visit, const MenuRow& recipe,
                                               const wire::CDevelopmentMenu& request) {
    std::vector<recipes::Material> materials;
    for (const auto& plain : recipes::mainMaterials(recipe)) {
        const auto chosen = std::ranges::find_if(request.material_data(), [&plain](const auto& material) {
            return material.material_id() >= plain.id && material.material_id() < plain.id + qualities;
        });
        if (chosen == request.material_data().end()) throw Refused{wire::MATERIAL_NOT_ENOUGH};
        materials.push_back({&validMaterial(visit, chosen->material_id()), plain.number});
    }
    return materials;
}

// The seasonings that the request chose. Each may be listed only once, in one quality. Otherwise a large amount could
// be spread over several lines, and would escape the penalty for too much.
std::vector<recipes::Seasoning> chosenSeasonings(const Visit& visit, const wire::CDevelopmentMenu& request) {
    std::vector<recipes::Seasoning> seasonings;
    for (const auto& chosen : request.relish_data()) {
        const auto& row = validMaterial(visit, chosen.material_id());
        const bool again =
            std::ranges::any_of(seasonings, [&row](const auto& other) { return other.row->group_id == row.group_id; });
        if (again || row.type != seasoning || chosen.num() < 1 || chosen.num() > recipes::mostUnits)
            throw Refused{wire::BAD_REQUEST};
        seasonings.push_back(
            {&row, chosen.num(), visit.game.tables.st_menu_material_group.find(row.group_id, request.menu_id())});
    }
    return seasonings;
}

void listIn(Dish& dish, const auto& ingredients) {
    for (const auto& ingredient : ingredients) {
        auto& used = *dish.add_materials();
        used.set_material_id(ingredient.row->config_id);
        used.set_num(ingredient.number);
    }
}

wire::SDevelopmentMenu developmentMenu(Visit& visit, const wire::CDevelopmentMenu& request) {
    auto& recipe = ownRecipe(visit.player, request.menu_id());
    const auto& row = visit.game.tables.st_menu.at(request.menu_id());
    if (request.gird_id() < 1 || request.gird_id() > recipe.unlock_num()) throw Refused{wire::SLOT_LOCKED};
    if (engine::utf8::length(request.name()) > recipes::longestDishName) throw Refused{wire::NAME_TOO_LONG};
    if (request.relish_data_size() > maxSeasonings) throw Refused{wire::BAD_REQUEST};

    const auto materials = chosenMaterials(visit, row, request);
    const auto seasonings = chosenSeasonings(visit, request);
    const int too_much = visit.game.tables.constant("match_overthreshold");
    Dish dish = dishOf(row, request.gird_id(), recipes::develop(row, recipe.level(), materials, seasonings, too_much));
    if (!request.name().empty()) dish.set_name(request.name());
    listIn(dish, materials);
    listIn(dish, seasonings);

    pay(visit, row.menu_chip_id, row.cost);
    pay(visit, PROP_GOLD_ID, costOf(visit.game.tables, visit.player, dish));
    const auto onSale = offerOnMenu(visit.game.tables, visit.player, dish.menu_id());
    auto& dishes = *recipe.mutable_food_datas();
    const auto old = std::ranges::find(dishes, dish.gird_id(), &Dish::gird_id);
    (old == dishes.end() ? *dishes.Add() : *old) = dish;
    gainRecipeExp(visit, recipe, 1);

    auto& restaurant = *visit.player.mutable_restaurant();
    restaurant.set_make_food_num(restaurant.make_food_num() + 1);
    wire::SDevelopmentMenu reply;
    *reply.mutable_food_data() = *findDish(visit.player, dish.menu_id(), dish.gird_id());
    visit.tell(happened::DishDeveloped{dish.menu_id(), reply.food_data().score()});
    visit.placeReply();  // the client gets the dish before its new price
    followDish(visit, dish.menu_id(), onSale);
    return reply;
}

// Developing a dish costs notes of its recipe. A player who has too few for a dish that a mission wants gets some every
// day.
void sendMissingNotes(Visit& visit, const happened::NewDay&) {
    for (const int menu_id : recipesAskedFor(visit)) {
        const MenuRow& row = visit.game.tables.st_menu.at(menu_id);
        if (owned(visit, row.menu_chip_id) >= row.cost) continue;
        sendMail(visit,
                 {"비법 쪽지를 찾았어요",
                  engine::formatText(
                      visit.game.say("%s 비법 쪽지가 떨어졌다면서요?\n서랍을 뒤져 몇 장 찾았어요. 다시 연구해 봐요."),
                      row.menu_name),
                  {reward(RW_PROP, row.menu_chip_id, notesADay)}});
    }
}

const Domain domain("recipes", [](Duties& duties) {
    duties.answer(getAllMenu);
    duties.answer(unlockMenu);
    duties.answer(unlockGird);
    duties.answer(useChipByLevel);
    duties.answer(developmentMenu);
    duties.hear(sendMissingNotes);
});

}  // namespace

wire::UnlockMenuData newRecipe(const Tables& tables, int menu_id, int level) {
    wire::UnlockMenuData recipe;
    recipe.set_menu_id(menu_id);
    recipe.set_unlock_num(1);
    recipe.set_level(level);
    const auto& row = tables.st_menu.at(menu_id);
    *recipe.add_food_datas() = dishOf(row, 1, recipes::develop(row, level, {}, {}, 0));
    recipe.set_max_score(recipe.food_datas(0).score());
    return recipe;
}

wire::UnlockMenuData& ownRecipe(save::Player& player, int menu_id) {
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

std::vector<recipes::Material> ingredientsOf(const Tables& tables, const Dish& dish) {
    std::vector<recipes::Material> ingredients;
    for (const auto& used : dish.materials())
        ingredients.push_back({&tables.st_menu_material.at(used.material_id()), used.num()});
    if (!ingredients.empty()) return ingredients;
    for (const auto [id, number] : recipes::mainMaterials(tables.st_menu.at(dish.menu_id())))
        ingredients.push_back({&tables.st_menu_material.at(id), number});
    return ingredients;
}

int materialCost(const Tables& tables, const save::Player& player, int menu_id, int gird_id) {
    const Dish* dish = findDish(player, menu_id, gird_id);
    return dish ? int(costOf(tables, player, *dish)) : 0;
}

std::int64_t materialTimeLeft(const Visit& visit, int material_id) {
    const auto& stocks = visit.player.materials();
    const auto stock = std::ranges::find(stocks, material_id, &wire::MaterialData::material_id);
    return stock == stocks.end() ? 0 : kitchen::timeLeft(stock->num(), stock->time(), visit.game.now());
}

void checkMaterials(const Visit& visit, const wire::FoodData& dish) {
    for (const auto& used : dish.materials()) validMaterial(visit, used.material_id());
    if (!dish.materials().empty()) return;
    for (const auto plain : recipes::mainMaterials(visit.game.tables.st_menu.at(dish.menu_id())))
        validMaterial(visit, plain.id);
}
