#include "app/Menu/DishCard.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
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

constexpr Size tallCard{260, 712};  // with the air beside it
constexpr double smallestWide = 0.95, lowestForTall = 600, besideName = 36, priceWidth = 90, costWidth = 50;

MaterialCells materialCellsOf(const LayoutMap& card) {
    std::vector<LayoutMap> cells[2];
    for (int i = 0; i < 8; ++i) cells[i / 4].push_back(QVutil->createMap(card["FileNode_" + std::to_string(i + 1)]));
    return {cells[0], cells[1], MaterialCells::Place::card};
}

// A low card has a single row, in which the seasonings follow the ingredients.
void lineUp(Node& row, const LayoutMap& card) {
    constexpr double widest = 292, step = 52, beforeSeasonings = 8;
    double end = 0;
    for (int i = 1; i <= 8; ++i) {
        Node& cell = card["FileNode_" + std::to_string(i)];
        if (i == 5) end += beforeSeasonings;
        if (!cell.isVisible()) continue;
        cell.setPosition(end + step / 2, 0);
        end += step;
    }
    row.setScale(std::min(1.0, widest / end));
}

// Of so many wide cards in a strip of this width.
double wideScale(std::size_t dishes, double strip) {
    return std::min(1.0, strip / (static_cast<double>(std::max<std::size_t>(dishes, 1)) * wideCardWidth));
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

DishStrip dishStrip(const std::string& layout, Size strip, std::size_t dishes) {
    if (strip.height >= lowestForTall)
        return {layout + "_tall",
                {.cell = {tallCard.width, 0}, .scale = std::min(1.0, strip.height / tallCard.height)}};
    if (const double scale = wideScale(dishes, strip.width); scale >= smallestWide)
        return {layout + "_wide", {.cell = {wideCardWidth * scale, 0}, .scale = scale}};
    return {layout, {.cell = {dishCardWidth, 0}}};
}

double widestStrip(const Node& window, Size screen) {
    constexpr double besideWindow = 24;
    return screen.width - 2 * besideWindow - (window.size().width - window.child("ScrollView_1")->size().width);
}

void fitWindow(Node& window, double cards, Size screen) {
    const bool tight = cards > widestStrip(window, screen);
    resize(window, std::max(cards, 2 * dishCardWidth), tight ? screen.height - phoneHeight : 0, screen);
}

void fitWindowTo(Node& window, std::size_t dishes, Size screen) {
    if (const double scale = wideScale(dishes, widestStrip(window, screen)); scale >= smallestWide)
        return fitWindow(window, dishes * wideCardWidth * scale, screen);
    const double more = screen.height - phoneHeight;
    if (window.child("ScrollView_1")->size().height + more < lowestForTall)
        return fitWindow(window, dishes * dishCardWidth, screen);
    resize(window, dishes * tallCard.width, more, screen);
}

void showDishCard(const LayoutMap& card, const FoodData& dish) {
    const int menu_id = dish.menu_id, slot = dish.gird_id;
    card.image("Image_dish").load(IconPath->getMenuIcon(menu_id));
    card.text("Text_foodname").setText(MenuData->getFoodName(dish));
    fitWidth(card.text("Text_foodname"), card["Image_bg"].size().width - besideName);
    const MenuRow& recipe = ConfigData->st_menu.at(menu_id);
    card.image("Image_panzi").load(nicheOf(recipe, "card"));
    card.text("Text_time_num_M").setText(Language->menuui.menu_making_time(recipe.menu_info));

    const int grade = MenuData->getMenuScorePassScore(menu_id, dish.score);
    card["Image_score"].setVisible(grade > 0);
    if (grade > 0) card.image("Image_score").load(IconPath->getMenuSetScoreImage(grade));
    MenuStateView(card["FileNode_leida"]).initFoodMenuInfoView(menu_id, slot);
    materialCellsOf(card).show(dish.materials);
    if (Node* row = card.find("Node_row")) {
        lineUp(*row, card);
    } else {
        const bool seasoned = card["FileNode_5"].isVisible();  // else one row stands in the middle of the room for two
        card["Node_main"].setPosition(0, seasoned ? 0 : card["Node_relish"].position().y / 2);
    }
    card.text("Text_cost_num_M").setText(QVutil->getNumString(MenuData->getMaterialCost(dish.materials)));
    card.text("Text_suggestprice_num_M").setText(QVutil->getNumString(MenuData->getMenuPrice(menu_id, grade)));
    fitWidth(card.text("Text_cost_num_M"), costWidth);
    fitWidth(card.text("Text_suggestprice_num_M"), priceWidth);
}
