#include "app/Menu/DishCard.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/Menu/MenuStateView.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

constexpr double nameWidth = 190, priceWidth = 64, costWidth = 38;

MaterialCells materialCellsOf(const LayoutMap& card) {
    std::vector<LayoutMap> cells[2];
    for (int i = 0; i < 8; ++i) cells[i / 4].push_back(QVutil->createMap(card["FileNode_" + std::to_string(i + 1)]));
    return {cells[0], cells[1], MaterialCells::Place::card};
}

}  // namespace

std::string nicheOf(const MenuRow& recipe, const std::string& shape) {
    return "UI/menuUI/niche/" + shape + "_" + std::to_string(std::clamp(recipe.menu_quality, 1, 5)) + ".png";
}

void showDishCard(const LayoutMap& card, const FoodData& dish) {
    const int menu_id = dish.menu_id, slot = dish.gird_id;
    card.image("Image_dish").load(IconPath->getMenuIcon(menu_id));
    card.text("Text_foodname").setText(MenuData->getFoodName(dish));
    fitWidth(card.text("Text_foodname"), nameWidth);
    const MenuRow& recipe = ConfigData->st_menu.at(menu_id);
    card.image("Image_panzi").load(nicheOf(recipe, "card"));
    card.text("Text_time_num_M").setText(Language->menuui.menu_making_time(recipe.menu_info));

    const int grade = MenuData->getMenuScorePassScore(menu_id, dish.score);
    card["Image_score"].setVisible(grade > 0);
    if (grade > 0) card.image("Image_score").load(IconPath->getMenuSetScoreImage(grade));
    MenuStateView(card["FileNode_leida"]).initFoodMenuInfoView(menu_id, slot);
    materialCellsOf(card).show(dish.materials);
    card.text("Text_cost_num_M").setText(QVutil->getNumString(MenuData->getMaterialCost(dish.materials)));
    card.text("Text_suggestprice_num_M").setText(QVutil->getNumString(MenuData->getMenuPrice(menu_id, grade)));
    fitWidth(card.text("Text_cost_num_M"), costWidth);
    fitWidth(card.text("Text_suggestprice_num_M"), priceWidth);
}
