// Recipes, the market, the menu, the chapter and the league.
#include "Owner.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyLeague.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/ShopData.h"
#include "app/Menu/DevelopmentSelection.h"
#include "app/public/ServerTime.h"
#include "league.pb.h"
#include "menu.pb.h"
#include "rules/formulas/Chapters.h"
#include "rules/formulas/League.h"

namespace {

constexpr int developDishesMission = 12, sellRecipeMission = 19, dishOnMenuMission = 39;
constexpr int slot = 1;  // he keeps one dish per recipe
constexpr int chipsKept = 10;
constexpr int chipsRaiseLevelsFrom = 8;  // from this level of the restaurant on

const FoodData& dishOf(int menu_id) { return *MenuData->findFood(menu_id, slot); }
int gradeOf(int menu_id) { return MenuData->getMenuScorePassScore(menu_id, dishOf(menu_id).score); }

// Returns the finest quality of a material that is in stock. `plain` is the id of the material's plainest quality.
int finest(int plain) {
    int id = plain + 4;
    while (id > plain && !MenuData->isUseLimitMaterialTwelve(id)) --id;
    return id;
}

int plainOf(const MaterialRow& material) { return material.config_id - material.quality + 1; }

// The finest materials, and the four seasonings that do most for the recipe.
DevelopmentSelection bestSelection(const MenuRow& recipe) {
    DevelopmentSelection best{recipe.menu_id, recipes::mainMaterials(recipe), {}};
    for (auto& material : best.materials) material.id = finest(material.id);
    const int unseasoned = DishPreview(best).dish.score;
    std::multimap<int, recipes::Amount, std::greater<>> byScore;
    for (const MaterialRow* plain : MenuData->getMenuMaterialDataForType(MenuDataModule::RELISH)) {
        const int amount = ConfigData->st_menu_material_group.at(plain->group_id, recipe.menu_id).threshold;
        best.seasonings = {{finest(plain->config_id), std::clamp(amount, 1, 3)}};
        byScore.emplace(DishPreview(best).dish.score, best.seasonings[0]);
    }
    best.seasonings.clear();
    for (const auto& [score, seasoning] : byScore) {
        if (score > unseasoned && best.seasonings.size() < 4) best.seasonings.push_back(seasoning);
    }
    return best;
}

// Returns the price to ask for a dish. A greedy owner asks for all the money that the poorest guest has.
int priceFor(int recommended) {
    return Owner::habit == Owner::Habit::greedy
               ? chapters::purseOf(ConfigData->st_chapter.at(RoleData->player_info.chapter_id))
               : recommended;
}
int priceOf(int menu_id) { return priceFor(MenuData->getOffer(dishOf(menu_id)).price); }

std::int64_t profitOf(int menu_id) { return priceOf(menu_id) - MenuData->getMaterialCost(dishOf(menu_id).materials); }

bool isInLeague(int menu_id) {
    const ThemeLeagueRow* theme = DyLeague->readTableData();
    return theme && RoleData->player_info.ct_level >= league::ctOpenLevel &&
           std::ranges::count(league::slotRecipes(*theme), menu_id);
}

wire::MainMenu entryOf(int menu_id, int price) {
    wire::MainMenu entry;
    entry.set_menu_id(menu_id);
    entry.set_gird_id(slot);
    entry.set_sale_gold(price);
    return entry;
}

}  // namespace

void Owner::learnRecipes() {
    for (const MenuRow& recipe : ConfigData->st_menu) {
        const int chips = int(owned(recipe.menu_chip_id));
        if (const UnlockMenuData* known = MenuData->findMenu(recipe.menu_id)) {
            const bool canRise = ConfigData->st_menu_lv.at(known->level).menu_exp > 0;
            if (me().ct_level < chipsRaiseLevelsFrom || chips <= chipsKept || !canRise) continue;
            wire::CUseChipByLevel feed;
            feed.set_menu_id(recipe.menu_id);
            feed.set_num(chips - chipsKept);
            ask<wire::SUseChipByLevel>(feed);
        } else if (chips >= recipe.menu_chip_num) {
            wire::CUnlockMenu learn;
            learn.set_menu_id(recipe.menu_id);
            ask<wire::SUnlockMenu>(learn);
        }
    }
}

// Buys seasonings, and materials for the dishes on the menu, if they are finer than what the owner has.
void Owner::goToMarket() {
    std::set<int> used;
    for (const auto& [menu_id, entry] : MenuData->mainMenuData) {
        for (const auto& material : recipes::mainMaterials(ConfigData->st_menu.at(menu_id))) used.insert(material.id);
    }
    for (const auto& [shop_id, tab] : {std::pair(Material_Type, ""), {Relish_Type, "CheckBox_zuoliao"}}) {
        int shelf = 0;
        for (const auto& [index, goods] : ShopDataModule::Offer(ShopData->offerOf(shop_id))) {
            const ShopRow& terms = ConfigData->st_shop.at(shop_id, goods.goods_id);
            const int plain = plainOf(ConfigData->st_menu_material.at(terms.item_id));
            ++shelf;
            if (goods.buy_num || terms.item_id <= finest(plain) || !canSpare(terms.price_type, 2 * terms.price) ||
                (shop_id == Material_Type && !used.contains(plain)))
                continue;
            open("Button_market", "Button_refresh");
            if (*tab) touch(tab);
            confirm("FileNode_" + std::to_string(shelf) + "/Image_icon");
            EXPECT_EQ(finest(plain), terms.item_id) << "bought at the market";
            backToRestaurant();
        }
    }
}

// Develops the dishes that would sell better or win more stars, and those that missions ask for.
void Owner::developDishes() {
    for (const MenuRow& recipe : ConfigData->st_menu) {
        const int menu_id = recipe.menu_id;
        if (!MenuData->isUnlockMenuPass(menu_id) || owned(recipe.menu_chip_id) < recipe.cost) continue;
        const DevelopmentSelection selection = bestSelection(recipe);
        const DishPreview preview(selection);
        const bool spoilt = !MenuData->findOverdue(dishOf(menu_id)).empty();
        const bool sellsBetter = priceFor(preview.offer.price) - selection.cost() > profitOf(menu_id);
        const bool isWanted = isInLeague(menu_id) ||
                              std::ranges::count(missionsAskingFor(dishOnMenuMission), menu_id, &MissionRow::param2);
        const bool forPractice = owned(recipe.menu_chip_id) > 3 && !missionsAskingFor(developDishesMission).empty();
        if (me().gold < selection.cost()) continue;
        if (spoilt || sellsBetter || (isWanted && preview.dish.grade > gradeOf(menu_id)) || forPractice)
            ask<wire::SDevelopmentMenu>(selection.request(slot, ""));
    }
}

// Puts the dishes on the menu that missions ask for, and then those with the highest profit.
void Owner::writeMenu() {
    std::set<int> asked;
    for (const MissionRow* row : missionsAskingFor(sellRecipeMission)) asked.insert(row->param1);
    for (const MissionRow* row : missionsAskingFor(dishOnMenuMission)) asked.insert(row->param2);
    std::vector<int> menu;
    for (const auto& [menu_id, recipe] : MenuData->unlockMenuData) {
        if (MenuData->findOverdue(dishOf(menu_id)).empty()) menu.push_back(menu_id);
    }
    std::ranges::stable_sort(menu, std::greater(), [&](int id) { return std::pair(asked.contains(id), profitOf(id)); });
    menu.resize(std::min<std::size_t>(menu.size(), ConfigData->st_res_lv.at(me().ct_level).menu_max));

    for (const int menu_id : menu) {
        const int price = priceOf(menu_id);
        const auto& onSale = MenuData->mainMenuData;
        if (MenuData->isMainMenuGridId(menu_id, slot) && onSale.at(menu_id).sale_gold == price) continue;
        wire::CAddMainMenu request;
        *request.mutable_main_menu() = entryOf(menu_id, price);
        const auto dropped =
            std::ranges::find_if(onSale, [&](const auto& entry) { return !std::ranges::count(menu, entry.first); });
        if (!onSale.contains(menu_id) && dropped != onSale.end())
            *request.mutable_del_menu() = entryOf(dropped->first, 0);
        ask<wire::SAddMainMenu>(request);
    }
    for (const auto& [menu_id, entry] : std::map(MenuData->mainMenuData)) {
        if (std::ranges::count(menu, menu_id)) continue;
        wire::CDelMainMenu request;
        *request.mutable_main_menu() = entryOf(menu_id, 0);
        ask<wire::SDelMainMenu>(request);
    }
}

// Moves to the last open chapter of the list. An activity's chapter counts only with `ofActivity`.
void Owner::chooseChapter(bool ofActivity) {
    const ChapterRow* furthest = nullptr;
    for (const ChapterRow& chapter : ConfigData->st_chapter) {
        const bool listed = !chapter.act || (ofActivity && DyActivity->offersChapter(chapter.chapter_id));
        if (listed && chapters::lockOf(chapter, me().ct_level, me().level) == chapters::Lock::open) furthest = &chapter;
    }
    if (furthest->chapter_id == me().chapter_id) return;
    open("Button_run", "ScrollView_chapter");
    rowWith("ScrollView_chapter", furthest->chapter_name);
    drag("ScrollView_chapter", {furthest->chapter_id > me().chapter_id ? -100.0 : 100.0, 0});  // shows the whole card
    confirm(within(rowWith("ScrollView_chapter", furthest->chapter_name), "Image_chapter"));
    EXPECT_EQ(me().chapter_id, furthest->chapter_id);
    backToRestaurant();
}

void Owner::enterLeague() {
    if (me().ct_level < league::ctOpenLevel || DyLeague->infoData.score > 0) return;
    if (!league::isOpenAt(ServerTime->hourOfNow())) return;
    if (traits().leagueTakesAnyDish) return enterFreeLeague();
    open("Button_more", "Button_msls");
    open("Button_msls", "FileNode_add1");
    for (int pos = 0; const int menu_id : league::slotRecipes(*DyLeague->readTableData())) {
        ++pos;
        if (!MenuData->isUnlockMenuPass(menu_id) || !MenuData->findOverdue(dishOf(menu_id)).empty() ||
            DyLeague->isAddFood(menu_id))
            continue;
        touch("FileNode_add" + std::to_string(pos) + "/Image_add");
        touch("ScrollView_1/Button_add");
    }
    touch("Button_sure");
    backToRestaurant();
    EXPECT_GT(DyLeague->infoData.score, 0);
    open("Button_more", "Button_arrange");
}

// In Japan the owner may enter any five recipes, and takes those that the judges like best.
void Owner::enterFreeLeague() {
    std::multimap<std::int64_t, int, std::greater<>> best;
    for (const auto& [menu_id, recipe] : MenuData->unlockMenuData) {
        if (MenuData->findOverdue(dishOf(menu_id)).empty())
            best.emplace(DyLeague->getJudgeScore(dishOf(menu_id)).score, menu_id);
    }
    wire::CThemeLeagueSubmit request;
    for (const auto& [score, menu_id] : best) {
        if (request.food_datas_size() == 5) break;
        auto& food = *request.add_food_datas();
        food.set_menu_id(menu_id);
        food.set_gird_id(slot);
        food.set_pos(request.food_datas_size());
    }
    ask<wire::SThemeLeagueSubmit>(request);
    EXPECT_GT(DyLeague->infoData.score, 0);
    backToRestaurant();
}
