#include "app/Menu/DishCard.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Menu/MenuStateView.h"
#include "app/QVutil.h"
#include "app/public/ScreenShape.h"
#include "app/public/text/TextFit.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr Size tallCard{260, 712};  // including the gap beside it
constexpr double roomyCard = 446, lowestForTall = 600;
constexpr double besideCard = 6, besideRow = 24, besideName = 36, besidePrice = 8, costWidth = 50;

MaterialCells materialCellsOf(const LayoutMap& card) {
    std::vector<LayoutMap> cells[2];
    for (int i = 0; i < 8; ++i) cells[i / 4].push_back(QVutil->createMap(card["FileNode_" + std::to_string(i + 1)]));
    return {cells[0], cells[1], MaterialCells::Place::card};
}

// Arranges the single row of a low card, in which the seasonings follow the ingredients. If there are many, they move
// closer together and their pictures shrink, but their amounts stay legible and on one line.
void lineUp(const LayoutMap& card) {
    constexpr double widestStep = 52, besidePicture = 2, beforeSeasonings = 8;
    std::vector<Node*> cells;
    for (int i = 1; i <= 8; ++i) cells.push_back(&card["FileNode_" + std::to_string(i)]);
    const auto shown = static_cast<double>(std::ranges::count_if(cells, &Node::isVisible));
    const double room = card["Image_bg"].size().width - besideRow - beforeSeasonings;
    const double step = std::min(widestStep, room / std::max(1.0, shown));
    double end = 0;
    for (Node* cell : cells) {
        if (cell == cells[4]) end += beforeSeasonings;
        if (!cell->isVisible()) continue;
        cell->setPosition(end + step / 2, 0);
        end += step;
        const LayoutMap parts = QVutil->createMap(*cell);
        const double scale = std::min(1.0, (step - besidePicture) / parts["Image_quality"].size().width);
        for (const char* picture : {"Image_quality", "Image_material"}) parts[picture].setScale(scale);
        fitWidth(parts.text("Text_num_M"), step - besidePicture);
    }
}

// Widens a low card, as there is more room when there are few dishes.
void widen(const LayoutMap& card, double width) {
    Node& holder = card["Node_1"];
    holder.setSize({width, 0});
    Layouts::arrange(holder);
}

void resize(Node& window, double strip, double higher, Size screen) {
    const double frame = window.size().width - window.child("ScrollView_1")->size().width;
    window.setSize({std::min(strip, widestStrip(window, screen)) + frame, window.size().height + higher});
    Layouts::arrange(window);
}

}  // namespace

std::string nicheOf(const MenuRow& recipe, const std::string& shape) {
    return "UI/menuUI/niche/" + shape + "_" + std::to_string(std::clamp(recipe.menu_quality, 1, 5)) + ".png";
}

DishStrip dishStrip(const std::string& layout, Size strip, double dishes) {
    if (strip.height >= lowestForTall)
        return {layout + "_tall",
                {.cell = {tallCard.width, 0}, .scale = std::min(1.0, strip.height / tallCard.height)}};
    return {layout, {.cell = {std::clamp(strip.width / std::max(1.0, dishes), dishCardWidth, roomyCard), 0}}};
}

void showDishes(Node& strip, const std::string& layout, const std::vector<FoodData>& dishes, FillDish fill) {
    const auto [name, shape] = dishStrip(layout, strip.size(), static_cast<double>(dishes.size()));
    const bool low = name == layout;
    const auto show = [fill = std::move(fill), low, width = shape.cell.width - besideCard](const LayoutMap& card,
                                                                                           const FoodData& dish) {
        if (low) widen(card, width);
        showDishCard(card, dish);
        fill(card, dish);
    };
    fillList(strip, name, dishes, show, shape);
}

double widestStrip(const Node& window, Size screen) {
    constexpr double besideWindow = 24;
    return screen.width - 2 * besideWindow - (window.size().width - window.child("ScrollView_1")->size().width);
}

void fitWindow(Node& window, double cards, Size screen) {
    const bool tight = cards > widestStrip(window, screen);
    resize(window, std::max(cards, 2 * dishCardWidth), tight ? screen.height - phoneHeight : 0, screen);
}

void fitWindowTo(Node& window, double dishes, Size screen) {
    const double higher = screen.height - phoneHeight;
    const bool tall = dishes * dishCardWidth > widestStrip(window, screen) &&
                      window.child("ScrollView_1")->size().height + higher >= lowestForTall;
    tall ? resize(window, dishes * tallCard.width, higher, screen)
         : resize(window, std::max(2.0, dishes) * roomyCard, 0, screen);
}

std::string spentIngredients(const FoodData& dish) {
    std::string names;
    for (const MaterialRow* row : MenuData->findOverdue(dish))
        names += std::string(names.empty() ? "" : edition().comma) + row->name;
    return names;
}

void showDishCard(const LayoutMap& card, const FoodData& dish) {
    const int menu_id = dish.menu_id, slot = dish.gird_id;
    card.image("Image_dish").load(IconPath->getMenuIcon(menu_id));
    card.text("Text_foodname").setText(MenuData->getFoodName(dish));
    fitWidth(card.text("Text_foodname"), card["Image_bg"].size().width - besideName);
    const MenuRow& recipe = ConfigData->st_menu.at(menu_id);
    card.image("Image_panzi").load(nicheOf(recipe, "card"));
    card.text("Text_time_num_M").setText(Language->menuui.menu_making_time(recipe.menu_info));

    const auto [grade, recommended] = MenuData->getOffer(dish);
    card["Image_score"].setVisible(grade > 0);
    if (grade > 0) card.image("Image_score").load(IconPath->getMenuSetScoreImage(grade));
    MenuStateView(card["FileNode_leida"]).initFoodMenuInfoView(menu_id, slot);
    materialCellsOf(card).show(dish.materials);
    card["Text_spent"].setVisible(!spentIngredients(dish).empty());
    if (card.find("Node_row")) lineUp(card);
    card.text("Text_cost_num_M").setText(QVutil->getNumString(MenuData->getMaterialCost(dish.materials)));
    card.text("Text_suggestprice_num_M").setText(QVutil->getNumString(recommended));
    fitWidth(card.text("Text_cost_num_M"), costWidth);
    Label& price = card.text("Text_suggestprice_num_M");
    fitWidth(price, price.parent()->size().width - price.position().x - besidePrice);
}
