// The restaurant's menu: which dishes are on sale, and at what price.
#include "server/menus.h"

#include <algorithm>
#include <functional>

#include "server/recipes.h"
#include "server/world.h"

namespace {

// Finds the entry of this recipe on the menu, whichever of its dishes is on sale.
auto findOnMenu(save::Player& player, int menu_id) {
    auto& menu = *player.mutable_menu();
    return std::find_if(menu.begin(), menu.end(), [=](const auto& entry) { return entry.menu_id() == menu_id; });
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

// Each recipe is on the menu only once: another dish of it, or another price, replaces the entry.
wire::SAddMainMenu addMainMenu(Visit& visit, const wire::CAddMainMenu& request) {
    wire::MainMenu added = request.main_menu();
    const auto* dish = findDish(visit.player, added.menu_id(), added.gird_id());
    if (!dish) throw Refused{wire::NOT_OWNED};
    checkMaterials(visit, *dish);
    checkPrice(visit.game.tables, added);
    added.set_sale_gold(added.sale_gold());  // marks the field as set: 0 is a price, too

    wire::SAddMainMenu reply;
    auto& menu = *visit.player.mutable_menu();
    auto place = findOnMenu(visit.player, added.menu_id());
    if (place == menu.end()) place = findOnMenu(visit.player, request.del_menu().menu_id());
    if (place == menu.end()) {
        const int level = visit.player.restaurant().level();
        if (menu.size() >= visit.game.tables.st_res_lv.at(level).menu_max) throw Refused{wire::MENU_FULL};
        *menu.Add() = added;
    } else {
        if (place->menu_id() != added.menu_id()) *reply.mutable_del_menu() = *place;
        *place = added;
    }
    *reply.mutable_main_menu() = added;
    visit.tell(MenuChanged());
    return reply;
}

wire::SDelMainMenu delMainMenu(Visit& visit, const wire::CDelMainMenu& request) {
    const auto place = findOnMenu(visit.player, request.main_menu().menu_id());
    if (place == visit.player.mutable_menu()->end()) throw Refused{wire::NOT_FOUND};
    wire::SDelMainMenu reply;
    *reply.add_main_menu() = *place;
    visit.player.mutable_menu()->erase(place);
    visit.tell(MenuChanged());
    return reply;
}

wire::SSetMainMenuSale setMainMenuSale(Visit& visit, const wire::CSetMainMenuSale& request) {
    const auto place = findOnMenu(visit.player, request.main_menu().menu_id());
    if (place == visit.player.mutable_menu()->end()) throw Refused{wire::NOT_FOUND};
    checkPrice(visit.game.tables, request.main_menu());
    place->set_sale_gold(request.main_menu().sale_gold());
    visit.tell(MenuChanged());
    wire::SSetMainMenuSale reply;
    *reply.mutable_main_menu() = *place;
    return reply;
}

// Sets each price on the menu to what `priceOf` returns. If any has changed, the client gets the whole menu without
// having asked for it.
void reprice(Visit& visit, const std::function<int(const wire::MainMenu&)>& priceOf) {
    bool isChanged = false;
    for (auto& entry : *visit.player.mutable_menu()) {
        const int price = priceOf(entry);
        isChanged |= price != entry.sale_gold();
        entry.set_sale_gold(price);
    }
    if (!isChanged) return;
    visit.push(getAllMainMenu(visit, {}));
    visit.tell(MenuChanged());
}

const Domain domain("menus", [](Duties& duties) {
    duties.answer(getAllMainMenu);
    duties.answer(addMainMenu);
    duties.answer(delMainMenu);
    duties.answer(setMainMenuSale);
});

}  // namespace

chapters::Offer offerOf(const Tables& tables, const ChapterRow& chapter, const wire::FoodData& dish) {
    return chapters::offerOf(chapters::purseOf(chapter), tables.st_menu.at(dish.menu_id()), dish.score(),
                             ingredientsOf(tables, dish));
}

chapters::Offer offerOnMenu(const Tables& tables, const save::Player& player, int menu_id) {
    const auto entry = std::ranges::find(player.menu(), menu_id, &wire::MainMenu::menu_id);
    const auto* dish = entry == player.menu().end() ? nullptr : findDish(player, menu_id, entry->gird_id());
    return dish ? offerOf(tables, tables.st_chapter.at(player.restaurant().chapter_id()), *dish) : chapters::Offer();
}

int worthOf(const Visit& visit, int menu_id, int gird_id) {
    const auto* dish = findDish(visit.player, menu_id, gird_id);
    if (!dish) return 0;
    const MenuRow& recipe = visit.game.tables.st_menu.at(menu_id);
    return recipes::priceOf(recipe, recipes::gradeOf(recipe, dish->score()));
}

void followDish(Visit& visit, int menu_id, chapters::Offer before) {
    const auto now = offerOnMenu(visit.game.tables, visit.player, menu_id);
    reprice(visit, [&](const wire::MainMenu& entry) {
        const int asked = entry.sale_gold();
        return entry.menu_id() == menu_id ? chapters::priceAfterChange(asked, before, now) : asked;
    });
}

// A dish at the recommended price gets the price that the new chapter recommends. A price that the player has chosen
// himself is lowered only if not even the richest guest there can pay it.
void followPurses(Visit& visit, const ChapterRow& before) {
    const Tables& tables = visit.game.tables;
    const ChapterRow& now = tables.st_chapter.at(visit.player.restaurant().chapter_id());
    reprice(visit, [&](const wire::MainMenu& entry) {
        const int asked = entry.sale_gold();
        const auto* dish = findDish(visit.player, entry.menu_id(), entry.gird_id());
        if (!dish) return asked;
        const int usual = offerOf(tables, now, *dish).price;
        if (asked == offerOf(tables, before, *dish).price) return usual;
        return asked > chapters::fullestPurseOf(now) ? std::min(asked, usual) : asked;
    });
}
