#include "app/Menu/DishCard.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/Menu/MenuStateView.h"
#include "app/QVutil.h"
#include "app/public/TextFit.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

constexpr double nameWidth = 176;
constexpr double trayWidth = 414, materialWidth = 68;

MaterialCells materialCellsOf(const LayoutMap& card) {
    std::vector<LayoutMap> cells[2];
    for (int i = 0; i < 8; ++i) cells[i / 4].push_back(QVutil->createMap(card["FileNode_" + std::to_string(i + 1)]));
    return {cells[0], cells[1], MaterialCells::Place::card};
}

// The ingredients share the tray, and grow smaller when there are many.
void spreadMaterials(const LayoutMap& card) {
    std::vector<engine::Node*> shown;
    for (int i = 1; i <= 8; ++i)
        if (engine::Node& cell = card["FileNode_" + std::to_string(i)]; cell.isVisible()) shown.push_back(&cell);
    if (shown.empty()) return;
    const double step = std::min(materialWidth, trayWidth / shown.size());
    for (double x = step / 2; engine::Node * cell : shown) {
        cell->setPosition(x, 0);
        cell->setScale(step / materialWidth);
        x += step;
    }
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
    spreadMaterials(card);
    card.text("Text_cost_num_M").setText(QVutil->getNumString(MenuData->getMaterialCost(dish.materials)));
    card.text("Text_suggestprice_num_M").setText(QVutil->getNumString(MenuData->getMenuPrice(menu_id, grade)));
}
